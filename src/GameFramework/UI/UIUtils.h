#pragma once
#include "GameFramework/ComponentExtension.h"
#include "engine/math/Rect.h"
#include "engine/scene/Template.h"
#include "engine/ui/Layout.h"
#include <optional>

class Button;
class Camera;
class Label;

namespace GameFramework {

// Fills lists on the screen with data, and finds where things in the world are seen.
class UIUtils {
public:
    // Places the copy at the parent's origin. Adds the component if the template has none.
    template<class T> static T* AddChild(Object& parent, const Template* plan) {
        Object& copy = *Instantiate(plan, &parent);
        ComponentExtension::ResetTransform(copy);
        T* component = copy.Get<T>();
        return component ? component : copy.Add<T>();
    }

    // Fills a list: calls setInfo(row, data) for each value. Rows are used again the next time, so setInfo must replace
    // their click handlers, not add more. An empty list hides its parent.
    template<class T, class Datas, class SetInfo>
    static void LoadWidgets(const Template* plan, Object& parent, std::vector<Ref<T>>& items,
                            const Datas& datas, SetInfo setInfo) {
        parent.SetActive(std::begin(datas) != std::end(datas));
        size_t count = 0;
        for (const auto& data : datas) {
            if (count == items.size()) items.push_back(AddChild<T>(parent, plan));
            T& item = *items[count++];
            item.object.SetActive(true);
            setInfo(item, data);
        }
        for (size_t i = count; i < items.size(); i++) items[i]->object.SetActive(false);
        Layout::ArrangeNow(parent);
    }
    // The same for rows that can show their data themselves; see UIItem.h.
    template<class T, class Datas>
    static void LoadItems(const Template* plan, Object& parent, std::vector<Ref<T>>& items,
                          const Datas& datas,
                          std::type_identity_t<std::function<void(T& item)>> onClick = {}) {
        LoadWidgets(plan, parent, items, datas, [&onClick](T& item, const auto& data) {
            item.onItemClick = onClick;
            item.SetInfo(data);
        });
    }

    struct Choice {
        std::string name;
        std::function<void()> choose;
    };
    // A list of buttons with these names. The buttons do nothing after their owner is destroyed.
    static void LoadButtons(const Template* plan, Object& parent, std::vector<Ref<Button>>& buttons,
                            const std::vector<Choice>& choices, Component* owner);

    // The size that the text needs in the label: as wide as the longest line within the limits, and as high as the text
    // is then.
    static Vec2 MeasureContentSize(const Label* label, std::string_view text, float minWidth, float maxWidth,
                                   float maxHeight);

    // ---- Where something in the world is seen, in the space of a rectangle on a screen that isn't in the world. None for
    // what lies behind the camera or outside of its picture.
    // The picture is spread over the whole screen, but only the part `rectVisible` of it, in shares, shows:
    // WorldToZoomedViewport finds the place in that part, ZoomedViewportToUI the place on the screen.
    static std::optional<Vec2> WorldToZoomedViewport(const Camera& cam, Vec3 worldPos,
                                                     const Rect& rectVisible);
    static std::optional<Vec2> ZoomedViewportToUI(Vec2 viewport, const ScreenRect& uiRoot);
    // The picture fills the rectangle `rtCanvas` of another screen.
    static std::optional<Vec2> WorldToRootCanvasFromRTCanvas(const Camera& cam, Vec3 worldPos,
                                                             const ScreenRect& rtCanvas,
                                                             const ScreenRect& rootCanvas);
    // The picture is as large as the screen, but only the part under `rawImage` is shown.
    static std::optional<Vec2> TryWorldToUIOnRenderTexture(const Camera& cam, Vec3 worldPos,
                                                           const ScreenRect& rawImage,
                                                           const ScreenRect& uiRoot);
};

} // namespace GameFramework
