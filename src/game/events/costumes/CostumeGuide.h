#pragma once

// Leads from a costume to the friend on the map who will wear it.
struct CostumeGuide {
    // Once for each costume of the tailor's: its friend stands out, and a tap opens the wardrobe.
    static void Begin();
};
