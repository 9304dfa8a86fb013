#include "frontend/SavedServersView.h"
#include "GameFramework/UI/OceanUI.h"
#include "GameFramework/UI/UIUtils.h"
#include "core/SaveManager.h"
#include "engine/core/Format.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "texts/LocalizationManager.h"
#include <ctime>

using GameFramework::UIUtils;

FIELDS(SavedServersView, _savedServerButtons, _buttonTemplate, _info, _nameText, _lastPlayedText,
       _playtimeText, _islandText)

void SavedServersView::Show() {
    object.SetActive(true);
    UpdateSavedServerButtons();
    _info->SetActive(false);
    if (!SaveManager::CurServerSave) return;
    const std::string& name = SaveManager::CurServerSave->Name;
    SelectServer(name);
    for (const Ref<Button>& button : _buttons)
        if (button->object.Name() == name)
            object.GetInChildren<ScrollView>()->ShowInMiddle(ScreenRect::Of(button->object));
}

void SavedServersView::UpdateSavedServerButtons() {
    std::vector<ServerSaveObject> worlds = SaveManager::ServerSaves;
    std::stable_sort(worlds.begin(), worlds.end(),
                     [](const auto& a, const auto& b) { return a.LastSave > b.LastSave; });
    std::vector<UIUtils::Choice> choices;
    for (const ServerSaveObject& world : worlds)
        choices.push_back({world.Name, [this, name = world.Name] { SelectServer(name); }});
    UIUtils::LoadButtons(_buttonTemplate, *_savedServerButtons, _buttons, choices, this);
}

void SavedServersView::SelectServer(const std::string& name) {
    SaveManager::SelectServer(name);
    for (const Ref<Button>& button : _buttons) OceanUI::Highlight(*button, button->object.Name() == name);
    _info->SetActive(false); // hidden first, because its rows read the chosen world when they appear
    _info->SetActive(true);
    ShowInfo(**SaveManager::CurServerSave);
}

void SavedServersView::ShowInfo(const ServerSaveObject& world) {
    _nameText->SetText(world.Name);
    std::tm date = SaveManager::ToLocalTime(world.LastSave);
    _lastPlayedText->SetText(Format(LocalizationManager::Text("LastPlayed"), date.tm_mon + 1, date.tm_mday,
                                    date.tm_hour, date.tm_min));
    _playtimeText->SetText(LocalizationManager::Duration(world.Playtime));
    _islandText->SetText(Format("{}", world.SpawnedIsland + 1));
}
