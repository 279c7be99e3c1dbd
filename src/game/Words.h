#pragma once

class ApiServer;

// What a script can say about the game as a program, besides what every script can:
//     open SettingDlg             opens a dialog by its layout, or by its opener, which may want a number or a text:
//                                 open OpenSettingDlg 26, open OpenPuzzleDlg 3,1,2
//     store GuideId 100           sets a number in the player's progress; the first lines come before it is read
//     record dressInfo {"openTime":0}    replaces a saved record, as the models that own it would find it at start
//     places                      tells which places of the cloud document are taken and which are free, and free numbers for an
//                                 event, a popup and texts
//     server PATH down            that path of the own server fails from now on: down, slow, nonsense; or mended
//     race PATH                   plays in real time until it is shown, and tells how long the start has taken
//     merge 5                     brings things in sight together, so many times; merge 30 PATH: until that is shown
//     read                        taps through the story that is being told
//     settle 20 a/       closes for so many seconds whatever shows itself, tells what it was, and leaves pictures of it
//     exp 50                      grants experience
//     function 1                  opens a function of the main screen
//     item 1720, gift 1720 2      drops an item on the map; hands over two of them
//     land 5                      opens that area
//     travel LandActivity701Scene goes to another map
//     look 7,7,0 9                looks at a cell, from that height
//     progress FILE               the game begins anew with the progress in a file, or without one with that of the testers'
//                                 account, which FABLEMERE_TEST_ACCOUNT and FABLEMERE_TEST_KEY name
//     kill                        ends the game at once, as a crash does
void AddGameWords(ApiServer& server);
