#pragma once

// The game's pages outside the client.
namespace GamePages {

void ShowForum();
void ShowTwitter();
void ShowTerms();
// The lobby hears of the first visit, and rewards it.
void ShowFaceBook();
void ShowDiscord();

}
