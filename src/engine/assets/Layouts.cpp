/*
 * Turns XML files below the content folder into trees of objects. Each file is parsed once and
 * kept in State; a Builder then walks its elements, makes an object for each, resolves templates
 * and "$" values, and notes references to other elements. These are set in a second pass, when the
 * whole tree exists, and the optional check of pictures and operations comes after that. The
 * finished tree stays detached until Create or BuildScene attaches it. Nodes point into the kept
 * documents, so Forget must not run while something is being built.
 */
#include "engine/assets/Layouts.h"

#include <pugixml.hpp>

#include <cctype>
#include <filesystem>
#include <map>
#include <set>

#include "engine/anim/Figure.h"
#include "engine/core/Elements.h"
#include "engine/core/Log.h"
#include "engine/core/MissingChild.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/core/Written.h"
#include "engine/data/Files.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/View.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Toggle.h"

using Node = pugi::xml_node;

namespace {
// Shared by all calls. Builders hold plain Nodes, so the documents in "files" must outlive them.
struct LayoutState {
    std::map<std::string, std::unique_ptr<pugi::xml_document>> files;  // by path below content/; empty when missing
    // Leads from a number to its text; while it is unset, TextOf leaves numbers as they are.
    std::function<std::string(int)> texts;
    // Paths whose faults have been told. Nothing is entered while checks are off, so a layout
    // built before they are turned on is still checked later.
    std::set<std::string> checked;
};
}

static LayoutState& State() {
    // Made at the first call, so it can be used however early in the program that comes.
    static LayoutState state;
    return state;
}

// Names come from tables too: they may name a folder, never leave it.
static bool IsSafe(const std::string& name) {
    // ".." is refused wherever it stands, so "a..b" is turned down as well as "../a". "land/Farm"
    // passes.
    return !name.empty() && name[0] != '/' && name.find("..") == std::string::npos;
}

// Whether this is the first time that it's built, and its faults are to be told.
static bool IsToCheck(const std::string& path) { return Layouts::checks && State().checked.insert(path).second; }

static ptrdiff_t LineAt(std::string_view text, ptrdiff_t offset) {
    std::string_view before = text.substr(0, size_t(std::max<ptrdiff_t>(offset, 0)));
    return 1 + std::count(before.begin(), before.end(), '\n');
}

static Node Load(const std::string& path) {
    // The entry is made before anything is read. A file that is missing or broken, or a name that
    // is refused, leaves it empty, so it isn't tried or told again until Forget.
    auto [at, added] = State().files.try_emplace(path);
    if (added && IsSafe(path)) {
        std::string text;
        if (ReadFile(ContentFolder() + "/" + path + ".xml", text)) {
            at->second = std::make_unique<pugi::xml_document>();
            // load_string parses a copy of its own, so the text may go when this block ends.
            auto result = at->second->load_string(text.c_str());
            if (!result) {
                LogWarn("%s.xml:%td: %s", path.c_str(), LineAt(text, result.offset), result.description());
                at->second = nullptr;
            }
        }
    }
    return at->second ? at->second->document_element() : Node();
}

// "layouts/MagnetDlg.xml:12"
static std::string PlaceOf(Node element) {
    // A node doesn't know its file or line. The document with the same root gives the path, and
    // the file is read again to count lines up to the node's offset. That is slow, but happens
    // only when a fault is told.
    for (const auto& [path, document] : State().files) {
        std::string text;
        if (document && document->root() == element.root() && ReadFile(ContentFolder() + "/" + path + ".xml", text))
            return path + ".xml:" + std::to_string(LineAt(text, element.offset_debug()));
    }
    return "layout";
}

// Whether anything in a template asks for a value of this name.
static bool AsksFor(Node element, const std::string& name) {
    // For the name "w" both "$w" and "$w|40" count, while "$wide" doesn't: the name must end there
    // or be followed by the bar.
    for (auto attribute : element.attributes())
        if (std::string_view value = attribute.value(); value == "$" + name || value.starts_with("$" + name + "|") ||
            value.find("$(" + name + ")") != value.npos)
            return true;
    auto children = element.children();
    return std::any_of(children.begin(), children.end(), [&](Node child) { return AsksFor(child, name); });
}

static bool HasSlot(Node element) {
    auto children = element.children();
    return std::string_view(element.name()) == "slot" || std::any_of(children.begin(), children.end(), HasSlot);
}

namespace {
class Given;

// What is under way while one layout is built: the values that a template was given, and what must wait until every
// element exists.
class Builder {
public:
    // Faults go to the log when there is no list for them.
    explicit Builder(Node root, bool checks, std::vector<std::string>* faults = nullptr)
        : m_root(root), m_checks(checks), m_faults(faults) {}

    // One link of the chain of templates that are being built, innermost first; null stands for
    // the layout itself. Each link lives on the stack of BuildFromTemplate, so no pointer to it
    // may be kept beyond that call.
    struct Scope {
        const Scope* outer = nullptr;
        Node use;   // the element that asked for the template
    };

    // Build comes first, then SetReferences, then CheckParts, which needs the origins that Build
    // notes when checks are on. Null means that the element was left out or couldn't be built.
    std::unique_ptr<Object> Build(Node element, const Scope* scope);
    void SetReferences(Object& root);
    void CheckParts(const Object& object, const Type* owner);
    // What a template was given by mistake is told with the place that gave it.
    void Fault(Node at, const std::string& what) {
        std::string fault = PlaceOf(at) + ": " + at.name() + " \"" + at.attribute("name").value() + "\": " + what;
        // Inside a template the fault's own place isn't enough to find the user, so the layout's
        // element that led there is added.
        if (at.root() != m_root.root())
            fault += ", in " + PlaceOf(m_own);
        if (m_faults)
            m_faults->push_back(fault);
        else
            LogWarn("%s", fault.c_str());
    }

private:
    // A field whose value began with "@", kept until the tree is whole. The component belongs to
    // an object of that tree, so the tree must live until SetReferences is done.
    struct Reference {
        Component* component;
        const Type::Field* field;
        std::string path;
        Node at, own;
    };

    friend class Given;
    static bool Fill(std::string& value, const Scope* scope);
    std::unique_ptr<Object> BuildOne(Node element, const Scope* scope);
    std::unique_ptr<Object> BuildFromTemplate(Node use, const Given& given, const Scope* scope);
    void CheckUse(Node use, Node root, const std::vector<std::string>& unasked);
    void Place(Object& object, const Attributes& given);
    void AddScripts(Object& object, Node element, const Attributes& given, const Scope* scope);
    void AddChildren(Object& object, Node element, const Scope* scope);
    void SetField(Component& component, const std::string& field, const std::string& value, Node at);

    Node m_root;
    Node m_own = m_root;  // the element of the layout itself that is built, or asks for what is
    bool m_checks;
    std::vector<std::string>* m_faults;
    std::vector<Reference> m_references;
    // "as" is the element whose attributes were applied last, which for a template is its use;
    // "own" is the layout's own element that led to it.
    struct Origin {
        Node as, own;
    };
    std::map<const Object*, Origin> m_elements;  // for the check
};

// An element's attributes, with "$name" replaced by what the template was given, or by what follows a "|". Within a longer
// text it is written "land/$(name)_roof".
class Given : public Attributes {
public:
    // With a builder its faults are told.
    Given(Node element, const Builder::Scope* scope, Builder* checks) : m_element(element), m_scope(scope), m_checks(checks) {}

    // Gives the fallback both when the attribute is missing and when it asks for a value that the
    // template wasn't given. So w="$w" in a template leaves the width alone if its user gives
    // none.
    std::string Text(const char* name, const std::string& otherwise = "") const override {
        // Noted even when the attribute is absent: what counts is that somebody would understand
        // it.
        if (m_checks)
            m_asked.insert(name);
        const pugi::xml_attribute attribute = m_element.attribute(name);
        if (!attribute)
            return otherwise;
        std::string value = attribute.value();
        return Builder::Fill(value, m_scope) ? value : otherwise;
    }
    // For the check
    std::vector<std::string> Unasked() const {
        // Means something only after every reader has run, since an attribute not read yet looks
        // like an unknown one.
        std::vector<std::string> names;
        for (auto attribute : m_element.attributes())
            if (!m_asked.contains(attribute.name()))
                names.push_back(attribute.name());
        return names;
    }
    void Doubt(const char* name, const char* what) const override {
        if (m_checks)
            m_checks->Fault(m_element, std::string(name) + "=\"" + Text(name) + "\" " + what);
    }

private:
    Node m_element;
    const Builder::Scope* m_scope;
    Builder* m_checks;
    mutable std::set<std::string> m_asked;
};
}

// Such a number is shown as any other that leads to no text; only "1" looks as it's written then.
static bool IsNoText(const std::string& text) {
    constexpr int kNobodys = -1;
    // Compares with what the table answers for -1. If it says "?" for unknown numbers, both 99999
    // and -1 give "?" and the text is missing. Without a table TextOf gives the number itself
    // back, and nothing is reported.
    return IsInt(text) && Layouts::TextOf(text) != text && Layouts::TextOf(text) == Layouts::TextOf(ToText(kNobodys));
}

// False when the template wasn't given the value and has none of its own.
bool Builder::Fill(std::string& value, const Scope* scope) {
    // Each "$(…)" is filled by a call of its own and put in place. With name="farm",
    // "land/$(name)_roof" has its mark at 5, turns "$name" into "farm" and becomes
    // "land/farm_roof".
    for (size_t at; (at = value.find("$(")) != std::string::npos;) {
        const size_t end = std::min(value.find(')', at), value.size() - 1);
        std::string part = "$" + value.substr(at + 2, end - at - 2);
        if (!Fill(part, scope))
            return false;
        value.replace(at, end - at + 1, part);
    }
    // "$4.99" is a price.
    if (value.size() < 2 || value[0] != '$' || !std::isalpha(static_cast<unsigned char>(value[1])))
        return true;
    // In "$w|40" the bar is at 2, so the name is "w" and "40" is used when w isn't given.
    size_t bar = value.find('|');
    std::string name = value.substr(1, bar == std::string::npos ? bar : bar - 1);
    if (scope && scope->use.attribute(name.c_str())) {
        value = scope->use.attribute(name.c_str()).value();
        // The given value was written by the template's user, who may stand in a template too, so
        // its own "$" is looked up one scope further out.
        return Fill(value, scope->outer);
    }
    if (bar == std::string::npos)
        return false;
    value = value.substr(bar + 1);
    return true;
}

// "left top", "wide bottom" or "fill"
static Vec2 AnchorOf(const Attributes& given, Vec2& max) {
    // Begins in the middle and lets each word change one direction, or both for "fill". "wide
    // bottom" sets x to 0 and 1, then y to 0 twice: min {0, 0} and max {1, 0}. When two words
    // speak of the same direction, the later one wins.
    Vec2 min{0.5f, 0.5f};
    max = min;
    for (const std::string& word : Split(given.Text("anchor"), ' ')) {
        const bool fills = word == "fill";
        if (word == "left" || word == "right")
            min.x = max.x = word == "right";
        else if (word == "bottom" || word == "top")
            min.y = max.y = word == "top";
        else if (!fills && word != "wide" && word != "high")
            given.Doubt("anchor", "is no place such as \"left top\"");
        if (fills || word == "wide")
            min.x = 0, max.x = 1;
        if (fills || word == "high")
            min.y = 0, max.y = 1;
    }
    return min;
}

// What an element doesn't say stays as its object has it: a template may have placed it.
void Builder::Place(Object& object, const Attributes& given) {
    // Runs twice for an object from a template: with the attributes of the template's root, then
    // with those of its use. Each value falls back to what the object has now, so the use changes
    // only what it names.
    Vec3 place = object.LocalPosition();
    object.SetSize({given.Number("w", object.Size().x), given.Number("h", object.Size().y)});
    object.SetPivot(given.Pair("pivot", object.Pivot()));
    object.SetLocalPosition({given.Number("x", place.x), given.Number("y", place.y), given.Number("z", place.z)});
    if (given.Has("scale"))
        object.SetLocalScale(Vec3(given.Pair("scale"), 1));
    object.SetLocalRotation(given.Number("turn", object.LocalRotation()));
    object.SetAlpha(given.Number("alpha", object.Alpha()));
    object.tag = given.Text("tag", object.tag);
    if (given.Has("anchor")) {
        Vec2 max, min = AnchorOf(given, max);
        object.SetAnchors(min, max);
    }
    // Touched only when written, so a use can show what its template has hidden, and otherwise
    // leaves it hidden.
    if (given.Has("hidden"))
        object.SetActive(!given.Truth("hidden"));
}

void Builder::SetField(Component& component, const std::string& name, const std::string& value, Node at) {
    // typeid of the reference gives the component's actual class, so the fields are those of the
    // script and not just of Component.
    const Type* type = Type::Of(typeid(component));
    const Type::Field* field = type ? type->FindField(name) : nullptr;
    if (!field)
        return Fault(at, "no field \"" + name + "\"");
    // What it points to may not be built yet, so it waits for SetReferences. The element of the
    // layout is noted too, because m_own has moved on by then.
    if (value.starts_with('@'))
        m_references.push_back({&component, field, value, at, m_own});
    else
        Guard("layout field " + name, [&] {
            // A value that doesn't fit the field is told with its place, and the field is passed
            // over while the building goes on.
            try {
                (*field)(component, Written{value});
            } catch (const ValueError&) {
                Fault(at, "field \"" + name + "\" takes no \"" + value + "\"");
            }
        });
}

static const Type* TypeOf(const Component& component) { return Type::Of(typeid(component)); }

// A template may have given the object the very script that its user names: two would answer each touch.
static Component* ScriptOf(Object& object, const Type& type) {
    // Only the very same type counts: a script derived from it doesn't, and another one is added.
    for (const auto& component : object.Components())
        if (TypeOf(*component) == &type)
            return component.get();
    return object.Add(type);
}

// Adds all scripts first and sets fields afterwards. For a use this runs a second time on the
// object that the template has made.
void Builder::AddScripts(Object& object, Node element, const Attributes& given, const Scope* scope) {
    std::map<std::string, Component*> added;
    if (given.Has("script")) {
        for (const std::string& name : Split(given.Text("script"), ' ')) {
            const Type* type = Type::Find(name);
            // Lives for one script only, so that a child missed while this one is added is told
            // with its name.
            MissingChild missing([&](const std::string& path) { Fault(element, name + " has no child \"" + path + "\""); });
            Component* component = type ? ScriptOf(object, *type) : nullptr;
            if (!component)
                Fault(element, "no script \"" + name + "\"");
            else
                added[name] = component;
        }
    }
    for (Node set : element.children("set")) {
        // Without a builder, so odd attributes of a "set" aren't reported, but "$" values are
        // filled from the same scope.
        const Given given(set, scope, nullptr);
        if (given.Text("if") == "0")
            continue;
        // A script named by this element comes first. Without a name the only one added is meant;
        // with two added, the "set" must say which. Otherwise a component that the object already
        // has is looked up by its type's name, such as a widget of the element or a script from
        // the template.
        const std::string script = given.Text("script");
        Component* component = nullptr;
        if (added.contains(script))
            component = added[script];
        else if (script.empty() && added.size() == 1)
            component = added.begin()->second;
        else
            for (const auto& candidate : object.Components())
                if (const Type* type = TypeOf(*candidate); type && type->name == script)
                    component = candidate.get();
        if (!component)
            Fault(element, "nothing to set fields of: \"" + script + "\"");
        else
            SetField(*component, set.attribute("field").value(), given.Text("value"), element);
    }
}

// What belongs into a template's slot comes from the element that uses it.
void Builder::AddChildren(Object& object, Node element, const Scope* scope) {
    // Comments and plain text between the elements are skipped, and "set" is left to AddScripts.
    for (Node child : element.children()) {
        if (child.type() != pugi::node_element || std::string_view(child.name()) == "set")
            continue;
        if (std::string_view(child.name()) == "slot") {
            // The children of the use are built in the scope outside the template, because that is
            // where they were written: their "$" values mean those of the user's surroundings.
            // Without a scope there is no user, and the slot stays empty.
            if (scope)
                AddChildren(object, scope->use, scope->outer);
            continue;
        }
        if (auto built = Build(child, scope))
            Object::Attach(std::move(built), &object);
    }
}

// Finds what a use says in vain. Attributes that Place or AddScripts read, such as "w" or
// "script", don't get here; each of the rest must be asked for somewhere in the template.
void Builder::CheckUse(Node use, Node root, const std::vector<std::string>& unasked) {
    for (const std::string& name : unasked)
        if (!AsksFor(root, name))
            Fault(use, "the template doesn't ask for \"" + name + "\"");
    auto children = use.children();
    auto isElement = [](Node child) {
        return child.type() == pugi::node_element && std::string_view(child.name()) != "set";
    };
    if (!HasSlot(root) && std::any_of(children.begin(), children.end(), isElement))
        Fault(use, "the template has no slot for what stands inside");
}

std::unique_ptr<Object> Builder::BuildFromTemplate(Node use, const Given& given, const Scope* scope) {
    // The name may itself hold a "$" value, so an outer template can choose the inner one.
    std::string name = given.Text("template");
    Node root = Load("layouts/templates/" + name);
    if (!root) {
        Fault(use, "no template \"" + name + "\"");
        return nullptr;
    }
    // A template that contains itself would never end. The chain is searched for the same use
    // element and not for the same name: when T holds a use of T, the inner use is built once, and
    // meeting it again inside itself is the fault.
    for (const Scope* outer = scope; outer; outer = outer->outer)
        if (outer->use == use) {
            Fault(use, "the template is used by itself");
            return nullptr;
        }
    Scope inner{scope, use};
    // The template's root is built completely, with its children and scripts, before name, place
    // and scripts of the use are laid over it.
    auto object = Build(root, &inner);
    if (!object)
        return nullptr;
    if (given.Has("name"))
        object->SetName(given.Text("name"));
    Place(*object, given);
    AddScripts(*object, use, given, scope);
    if (m_checks) {
        CheckUse(use, root, given.Unasked());
        // Replaces the entry that Build made for the template's root, so later faults point to the
        // use.
        m_elements[object.get()] = {use, m_own};
    }
    return object;
}

std::unique_ptr<Object> Builder::Build(Node element, const Scope* scope) {
    // m_own follows the elements of the layout's own file and stays on the use while a template's
    // elements are built. It is put back afterwards, so the siblings that follow are told rightly.
    const Node outer = m_own;
    if (element.root() == m_root.root())
        m_own = element;
    auto built = BuildOne(element, scope);
    m_own = outer;
    return built;
}

std::unique_ptr<Object> Builder::BuildOne(Node element, const Scope* scope) {
    Given given(element, scope, m_checks ? this : nullptr);
    std::string kind = element.name();
    // Exactly "0" leaves the element out with all that is below it, after "$" values are filled;
    // other values build it.
    if (given.Has("if") && given.Text("if") == "0")
        return nullptr;
    given.Has("owner");  // for the check
    if (kind == "use")
        return BuildFromTemplate(element, given, scope);
    const Elements::Fill* fill = Elements::Find(kind);
    // A "node" is a bare object that only holds others, so it needs no filler.
    if (kind != "node" && !fill) {
        Fault(element, "unknown element");
        return nullptr;
    }
    auto object = Object::Detached(given.Text("name", kind));
    // Comes before the filler, since several fillers look at the size or scale, or replace them.
    Place(*object, given);
    if (kind != "node")
        Guard("layout element " + kind, [&] { (*fill)(*object, given); });
    // Children come before scripts, so that a script finds them when it is added.
    AddChildren(*object, element, scope);
    AddScripts(*object, element, given, scope);
    if (m_checks) {
        // All readers have run by now, so an attribute still unasked is one that nothing here
        // understands.
        for (const std::string& name : given.Unasked())
            Fault(element, "unknown attribute \"" + name + "\"");
        if (std::string text = given.Text("text"); kind == "text" && IsNoText(text))
            Fault(element, "no text " + text);
        m_elements[object.get()] = {element, m_own};
    }
    return object;
}

// Paths begin at the script's own object, or else at the layout's root.
void Builder::SetReferences(Object& root) {
    // Several elements are written with commas and each with its own "@": "@ok, @list/first" looks
    // for "ok" and "list/first".
    for (const Reference& reference : m_references) {
        // Put back to where the field was written, so that Fault names the right element of the
        // layout.
        m_own = reference.own;
        std::vector<Ref<Object>> found;
        for (const std::string& path : Split(reference.path, ',')) {
            std::string_view way = Trim(path).substr(1);
            auto object = reference.component->Owner().Find(way);
            if (!object)
                object = root.Find(way);
            if (!object)
                Fault(reference.at, "no element at \"" + path + "\"");
            // An element that wasn't found is entered as null, which keeps the others at their
            // places in the list.
            found.emplace_back(object);
        }
        // A field that takes one reference refuses a list, and the other way round.
        try {
            (*reference.field)(*reference.component, Value(found));
        } catch (const ValueError&) {
            // The list is tried first even for a single path. When the field refuses it, the first
            // element alone is given and any others are dropped.
            Guard("layout reference", [&] { (*reference.field)(*reference.component, Value(found.front())); });
        }
    }
}

static bool Answers(const Object* object, const std::string& operation) {
    // The search begins at the object itself and goes up to the top of the tree. It asks for a
    // method of this name, whichever component has it.
    for (; object; object = object->Parent())
        for (const auto& component : object->Components())
            if (const Type* type = TypeOf(*component); type && type->FindMethod(operation))
                return true;
    return false;
}

// Whether the pictures, figures and operations are there that its parts name. Pieces that are put below a script of theirs name it:
// owner="MapOpen".
void Builder::CheckParts(const Object& object, const Type* owner) {
    std::string picture, operation;
    // Objects that a widget or script made for itself have no entry. They get an empty one here,
    // and their faults are told without a file.
    const Origin written = m_elements[&object];
    m_own = written.own;
    if (auto image = object.Get<Image>())
        picture = image->PictureName();
    else if (auto sprite = object.Get<Sprite>())
        picture = sprite->PictureName();
    if (!picture.empty() && !Pictures::Find(picture))
        Fault(written.as, "no picture \"" + picture + "\"");
    if (auto figure = object.Get<Figure>(); figure && !figure->DataName().empty() && !Clips::Knows(figure->DataName()))
        Fault(written.as, "no figure \"" + figure->DataName() + "\"");
    if (auto button = object.Get<Button>())
        operation = button->click;
    else if (auto toggle = object.Get<Toggle>())
        operation = toggle->change;
    // The owner isn't in this tree yet when a piece is built by itself, so its type is asked
    // instead of a component.
    if (!operation.empty() && !Answers(&object, operation) && !(owner && owner->FindMethod(operation)))
        Fault(written.as, "nobody has the operation " + operation);
    for (Object* child : object.Children())
        CheckParts(*child, owner);
}

static std::unique_ptr<Object> BuildTree(const std::string& name, bool checks, std::vector<std::string>* faults = nullptr) {
    Node root = Load("layouts/" + name);
    if (!root)
        return nullptr;
    Builder builder(root, checks, faults);
    auto object = builder.Build(root, nullptr);
    if (object) {
        // Only now does every element exist, so paths can lead forward as well as back.
        builder.SetReferences(*object);
        if (checks)
            builder.CheckParts(*object, Type::Find(root.attribute("owner").value()));
        // A layout whose root has no name is called after its file: "dialogs/Shop" gives "Shop".
        // Without a slash rfind gives npos, and adding 1 makes that 0, so the whole name is taken.
        if (!root.attribute("name"))
            object->SetName(name.substr(name.rfind('/') + 1));
    }
    return object;
}

std::unique_ptr<Object> Layouts::Build(const std::string& name) {
    // Never gives null: when there is no such layout, or it can't be built, an empty object of
    // that name takes its place after a warning. Callers need no test.
    if (auto object = BuildTree(name, IsToCheck("layouts/" + name)))
        return object;
    LogWarn("no layout \"%s\"", name.c_str());
    return Object::Detached(name.substr(name.rfind('/') + 1));
}

// The canvas may be larger or smaller by now than the one for which the layout was drawn.
static void FollowCanvas(Object& root, Object* parent) {
    auto canvas = PartOf<Canvas>(parent);
    if (!canvas || !canvas->onScreen)
        return;
    // With a canvas 100 wider than designed, a root anchored at the right, below a parent with its
    // pivot in the middle, moves by (1 - 0.5) * 100 = 50 and keeps its width. A "wide" one has its
    // middle at 0.5, stays where it is and grows by 100.
    Vec2 grown = parent->Size() - Canvas::designSize;
    Vec2 middle = (root.AnchorMin() + root.AnchorMax()) / 2;
    root.SetLocalPosition(root.LocalPosition() + Vec3((middle - parent->Pivot()) * grown));
    root.SetSize(root.Size() + grown * (root.AnchorMax() - root.AnchorMin()));
}

Object* Layouts::Create(const std::string& name, Object* parent) {
    auto object = Build(name);
    // Done before attaching, so the object joins its parent with its final place and size.
    FollowCanvas(*object, parent);
    return Object::Attach(std::move(object), parent);
}

bool Layouts::Exists(const std::string& name) { return bool(Load("layouts/" + name)); }

// Places that differ in a number only share a scene: LandActivity701Scene is LandActivityScene, unless it has its own.
static Node LoadScene(const std::string& name) {
    // An exact name wins, so one place of a numbered family can have a scene of its own while the
    // rest share theirs.
    if (Node own = Load("scenes/" + name))
        return own;
    std::string shared = name;
    // Takes out every digit, wherever it stands.
    std::erase_if(shared, [](unsigned char c) { return std::isdigit(c); });
    return Load("scenes/" + shared);
}

bool Layouts::SceneExists(const std::string& name) { return bool(LoadScene(name)); }

// Everything hangs on one unseen object first, so that all of it is created before any of it starts.
static std::unique_ptr<Object> BuildSceneTree(const std::string& name) {
    Node scene = LoadScene(name);
    if (!scene)
        return nullptr;
    auto all = Object::Detached(name);
    const bool checks = IsToCheck("scenes/" + name);
    // One builder serves the whole scene, so references can lead from one top object to another.
    // The scene's root element itself makes no object.
    Builder builder(scene, checks);
    for (Node element : scene.children())
        if (element.type() == pugi::node_element)
            if (auto object = builder.Build(element, nullptr))
                Object::Attach(std::move(object), all.get());
    builder.SetReferences(*all);
    if (checks)
        builder.CheckParts(*all, nullptr);
    return all;
}

// Builds the whole scene unattached, collects the names from its images and sprites, and throws it
// away. That costs as much as building it for show, so it isn't for every frame. Pictures that
// scripts choose later aren't among them.
std::vector<std::string> Layouts::PicturesOf(const std::string& scene) {
    std::set<std::string> pictures;
    if (auto all = BuildSceneTree(scene)) {
        for (Image* image : all->AllDown<Image>(true))
            pictures.insert(image->PictureName());
        for (Sprite* sprite : all->AllDown<Sprite>(true))
            pictures.insert(sprite->PictureName());
    }
    // Images and sprites without a picture have put the empty name in.
    pictures.erase("");
    return {pictures.begin(), pictures.end()};
}

bool Layouts::BuildScene(const std::string& name) {
    auto all = BuildSceneTree(name);
    if (!all)
        return false;
    Object* shown = Object::Attach(std::move(all), nullptr);
    // The children move up to the root, and their holder goes. The loop runs over a copy, because
    // each SetParent takes an object out of the list.
    for (Object* object : std::vector<Object*>(shown->Children()))
        object->SetParent(nullptr);
    shown->Destroy();
    return true;
}

void Layouts::SetTexts(std::function<std::string(int)> texts) { State().texts = std::move(texts); }

std::string Layouts::TextOf(const std::string& text) {
    // Only whole numbers are looked up; other text, and numbers while no table is set, comes back
    // as it is.
    return IsInt(text) && State().texts ? State().texts(ToInt(text)) : text;
}

// The next use of a layout reads its file again, so changes on disk show without a restart. Nodes
// taken before this are no longer valid.
void Layouts::Forget() { State().files.clear(); }

std::vector<std::string> Layouts::All() {
    std::vector<std::string> names;
    std::filesystem::path folder = ContentFolder() + "/layouts";
    if (!std::filesystem::exists(folder))
        return names;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        // Taken relative to the folder and without its ending, "layouts/dialogs/Shop.xml" becomes
        // "dialogs/Shop", the form that Build and Check take.
        auto path = entry.path().lexically_relative(folder);
        // Templates are left out because they are built through a use, with its values.
        if (path.extension() == ".xml" && *path.begin() != "templates")
            names.push_back(path.replace_extension().string());
    }
    // A folder is walked in no fixed order; sorting gives the same list each time.
    std::sort(names.begin(), names.end());
    return names;
}

std::vector<std::string> Layouts::Check(const std::string& name) {
    std::vector<std::string> faults;
    // Always checks, whatever Layouts::checks says, and doesn't mark the layout as checked. The
    // tree is dropped at once; only the faults are wanted, and an empty list means that none were
    // found.
    if (!BuildTree(name, true, &faults))
        faults.push_back("can't be built");
    return faults;
}
