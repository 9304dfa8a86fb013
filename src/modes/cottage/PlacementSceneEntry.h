#pragma once

// The way from the main menu into the cottage and back.
class PlacementSceneEntry {
public:
    // Does nothing unless the main menu is open: not while a game begins, in a pause, or during another visit.
    static void EnterFromMenu();
    static void ReturnToMenu();
    static bool IsBusy(); // the player is in the cottage or on the way there
};
