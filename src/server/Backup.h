#pragma once

#include <string>

// Writes a whole copy of the database into the folder while people save, also when its files were deleted or moved and a
// server still has them open. Gives its name.
std::string Backup(const std::string& database, const std::string& folder);
// Puts a backup into the database's place. What was there stays beside it.
void Restore(const std::string& database, const std::string& backup);
