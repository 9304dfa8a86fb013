#pragma once

// The way from the main menu into the cottage and back.
class PlacementSceneEntry {
public:
    // Only from the menu itself: not while a game begins, in a pause, or during another visit.
    static void EnterFromMenu();
    static void ReturnToMenu();
    static bool IsBusy(); // somebody is there, or on his way
};
