#include "GameFramework/UI/OceanUI.h"
#include "GameFramework/UI/GuideUIStyle.h"
#include "GameFramework/UI/OceanUISprites.h"
#include "GameFramework/UI/OptionsTextRepair.h"
#include "engine/core/Format.h"
#include "engine/scene/Template.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ScrollView.h"
#include <utility>

static constexpr float Strength = 0.18f;
static constexpr float HeaderHeight = 140, HeaderMiddle = 90; // from the upper edge
static constexpr std::string_view HeaderName = "Ocean header";

void OceanUI::Place(ScreenRect& rect, Vec2 position, Vec2 size) {
    rect.SetPivot({0.5f, 0.5f});
    rect.SetAnchor({0.5f, 0.5f});
    rect.SetSizeDelta(size);
    rect.SetPosition(position);
    rect.object.SetLocalScale(Vec3::One);
}

static ScreenRect* Cover(Object& object, Vec2 position, Vec2 size, std::string_view skin) {
    auto* image = object.Add<Picture>();
    OceanUI::Place(image->GetRect(), position, size);
    GuideUIStyle::Skin(*image, skin);
    if (skin == "white") image->SetColor(OceanUI::Ivory);
    return &image->GetRect();
}

ScreenRect* OceanUI::Panel(Object& parent, std::string name, Vec2 position, Vec2 size,
                           std::string_view skin) {
    return Cover(*Object::Create(std::move(name), &parent), position, size, skin);
}

Label* OceanUI::Text(Object& parent, std::string_view text, Vec2 position, Vec2 size, float fontSize) {
    auto* label = Object::Create("Text", &parent)->Add<Label>();
    TextStyle style;
    style.font = Font();
    style.size = fontSize;
    style.anchor = TextAnchor::Middle;
    label->SetStyle(style);
    StrongText(*label);
    label->SetColor(Ink);
    label->SetTakesPointer(false);
    label->SetText(text);
    Place(label->GetRect(), position, size);
    return label;
}

::Font* OceanUI::Font() { return ::Font::Default(); }

void OceanUI::StrongText(Label& text) {
    TextStyle style = text.Style();
    style.bold = true;
    style.dilation = Strength;
    style.outlineWidth = 0;
    text.SetStyle(style);
}

::Button* OceanUI::Button(Object& parent, const std::string& title, Vec2 position, Vec2 size,
                          std::function<void()> action, bool gold) {
    Object& object = *Instantiate(Assets::Load<Template>("Screens/Touchable"), &parent);
    object.SetName(title);
    Cover(object, position, size, gold ? "white" : "blue");
    auto* image = object.Get<Picture>();
    if (gold) image->SetColor(Sunlight);
    bool closes = title == "×";
    OceanUISprites::Apply(image, closes ? "close" : gold ? "gold" : "blue");
    auto* button = object.Get<::Button>();
    if (action) button->OnClicked.Add(button, std::move(action));
    OceanUISprites::Configure(button);

    Label* label = Text(object, title, {}, size - Vec2{16, 6}, TextSize);
    TextStyle style = label->Style();
    style.align = TextAlign::Center;
    label->SetStyle(style);
    label->SetColor(gold ? Ink : Color::White);
    label->object.SetActive(!closes);
    if (closes) Instantiate(Assets::Load<Template>("Screens/Thumb"), &object);
    return button;
}

void OceanUI::Highlight(::Button& button, bool on) {
    OceanUISprites::Apply(button.Get<Picture>(), on ? "blue" : "pale");
    button.object.GetInChildren<Label>()->SetColor(on ? Color::White : Ink);
}

void OceanUI::Frame(Object& root, const std::string& title, int icon) {
    if (root.Find(HeaderName)) return;
    auto* image = root.Get<Picture>();
    OceanUISprites::Apply(image ? image : root.Add<Picture>(), "frame");

    Vec2 size = ScreenRect::Of(root).Size();
    Object& header = Panel(root, std::string(HeaderName), {0, size.y / 2 - HeaderMiddle},
                           {size.x - 50, HeaderHeight}, "blue")
                         ->object;
    header.SetSiblingIndex(0);
    header.Get<Picture>()->SetEnabled(false);
    Picture* symbol = GuideUIStyle::AddIcon(header, icon, {-size.x / 2 + 120, 10}, {145, 145});
    if (title == "设置") symbol->SetSprite(OceanUISprites::HeaderIcon(0));
    if (title == "商城") symbol->SetSprite(OceanUISprites::HeaderIcon(1));
    if (title.find("存档") != title.npos) symbol->SetSprite(OceanUISprites::HeaderIcon(2));
    Text(header, title, {55, 0}, {size.x - 300, 80}, TitleSize)->SetColor(Color::White);
}

void OceanUI::AssetIcon(Object& parent, std::string_view asset, Vec2 position, Vec2 size) {
    std::string name = Format("Artwork {}", asset);
    Sprite* sprite = parent.Find(name) ? nullptr : Sprite::Find(Format("GuideUI/{}", asset));
    if (!sprite) return;
    Picture* icon = GuideUIStyle::AddIcon(parent, 0, position, size);
    icon->object.SetName(name);
    icon->SetSprite(sprite);
}

void OceanUI::StyleControls(Object& root) {
    OptionsTextRepair::Apply(&root);
    for (Label* text : root.AllInChildren<Label>()) {
        text->SetColor(Ink);
        StrongText(*text);
    }
    for (auto* button : root.AllInChildren<::Button>()) {
        OceanUISprites::Apply(button->Get<Picture>(), button->object.Name() == "×" ? "close" : "pale");
        if (Object* outline = button->object.Find("Outline")) outline->SetActive(false);
    }
}

void OceanUI::Settings(Object& root) {
    for (const ScrollView* page : root.AllInChildren<ScrollView>()) {
        bool isDark = false;
        for (Object* row : page->Content()->object.Children())
            if (auto* paper = row->Get<Picture>(); paper && row->IsSwitchedOn())
                paper->SetColor(std::exchange(isDark, !isDark) ? Ivory : Sand);
    }
}
