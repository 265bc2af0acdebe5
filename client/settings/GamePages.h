#pragma once

// The game's pages outside the client. A build may lack some: then the player is told.
namespace GamePages {

void ShowForum();
void ShowTwitter();
void ShowTerms();
// The lobby hears of the first visit, and rewards it.
void ShowFaceBook();
void ShowDiscord();

}
