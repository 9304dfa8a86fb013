#include "GameFramework/UI/UiTools.h"
#include "GameFramework/ComponentExtension.h"
#include "engine/graphics/Camera.h"
#include "engine/math/Math.h"
#include "engine/scene/Methods.h"
#include "engine/scene/Scene.h"

namespace GameFramework {

void UiTools::SetActive(Object* object, bool active) {
    if (!object) return;
    object->SetActive(active);
    auto children = object->Children();
    if (!active ||
        std::any_of(children.begin(), children.end(), [](auto* child) { return child->IsSwitchedOn(); }))
        return;
    for (Object* child : std::vector(children.begin(), children.end())) SetActive(child, true);
}

void UiTools::SetChildLayer(const Object& object, int layer) {
    for (Object* child : object.Children()) ComponentExtension::SetLayerRecursively(child, layer);
}

std::string UiTools::GetHierarchy(const Object* object) {
    if (!object) return {};
    std::string above = GetHierarchy(object->Parent());
    return above.empty() ? object->Name() : above + '\\' + object->Name();
}

// ---- Methods

static void CallMethod(std::span<Component* const> components, std::string_view name, const Json& argument) {
    std::vector<Ref<Component>> targets(components.begin(),
                                        components.end()); // a copy, because the calls may change the list
    for (const Ref<Component>& target : targets)
        if (const Method* method = target ? MethodList::Find(target->GetType(), name) : nullptr)
            RunGuarded(target, "a method called by name", [&] { method->Call(*target, argument); });
}

void UiTools::Execute(Object& object, std::string_view method, const Json& argument) {
    CallMethod(object.Components(), method, argument);
}

void UiTools::ExecuteAll(Object& root, std::string_view method, const Json& argument) {
    CallMethod(root.AllInChildren<Component>(), method, argument);
}

void UiTools::Broadcast(std::string_view method, const Json& argument) {
    CallMethod(Scenes::FindAll<Component>(), method, argument);
}

std::string UiTools::GetFuncName(const Component* component, std::string_view method) {
    if (!component) return "<null>";
    std::string name(component->GetType().name);
    return method.empty() ? name : name.append("/").append(method);
}

// ---- What a camera sees

Vec3 UiTools::PointAhead(const Camera& camera, Vec2 share, float depth) {
    Vec3 from, direction;
    camera.PixelRay(share * camera.Pixels(), from, direction);
    return from + direction * (depth / Dot(direction, camera.object.Forward()));
}

static UiTools::Points PointsAhead(const Camera& camera, float depth, const Object* relativeTo,
                                   const std::array<Vec2, 4>& shares) {
    UiTools::Points points;
    for (size_t i = 0; i < points.size(); i++) {
        Vec3 point = UiTools::PointAhead(camera, shares[i], depth);
        points[i] = relativeTo ? relativeTo->ToLocal(point) : point;
    }
    return points;
}

UiTools::Points UiTools::GetSides(const Camera& camera, float depth, const Object* relativeTo) {
    return PointsAhead(camera, depth, relativeTo, {{{0, 0.5f}, {0.5f, 1}, {1, 0.5f}, {0.5f, 0}}});
}

UiTools::Points UiTools::GetWorldCorners(const Camera& camera, float depth, const Object* relativeTo) {
    return PointsAhead(camera, depth, relativeTo, {{{0, 0}, {0, 1}, {1, 1}, {1, 0}}});
}

// ---- Values

Vec3 UiTools::Round(Vec3 v) { return {RoundHalfEven(v.x), RoundHalfEven(v.y), RoundHalfEven(v.z)}; }
Color UiTools::ApplyPMA(Color color) { return (color * color.a).WithAlpha(color.a); }

std::string UiTools::KeyToCaption(Key key) {
    struct Named {
        Key key;
        std::string_view caption;
    };
    static constexpr Named Captions[] = {
        {"backspace", "BS"},  {"tab", "Tab"},        {"enter", "NT"},       {"numpadEnter", "NT"},
        {"pause", "PS"},      {"escape", "Esc"},     {"space", "SP"},       {"delete", "Del"},
        {"upArrow", "UP"},    {"downArrow", "DN"},   {"leftArrow", "LT"},   {"rightArrow", "RT"},
        {"insert", "Ins"},    {"home", "Home"},      {"end", "End"},        {"pageUp", "PU"},
        {"pageDown", "PD"},   {"numLock", "Num"},    {"capsLock", "Cap"},   {"scrollLock", "Scr"},
        {"rightShift", "RS"}, {"leftShift", "LS"},   {"rightCtrl", "RC"},   {"leftCtrl", "LC"},
        {"rightAlt", "RA"},   {"leftAlt", "LA"},     {"minus", "-"},        {"equals", "="},
        {"leftBracket", "["}, {"rightBracket", "]"}, {"backslash", "\\"},   {"hash", "#"},
        {"semicolon", ";"},   {"quote", "'"},        {"backquote", "`"},    {"comma", ","},
        {"period", "."},      {"slash", "/"},        {"numpadDivide", "/"}, {"numpadMultiply", "*"},
        {"numpadMinus", "-"}, {"numpadPlus", "+"},   {"numpadPeriod", "."}};
    for (const Named& named : Captions)
        if (named.key == key) return std::string(named.caption);
    std::string_view name = key.Name();
    if (name.starts_with("numpad")) return "K" + std::string(name.substr(6));
    bool isShort = name.size() == 1 || (name.starts_with('f') && name.size() <= 3); // letters, digits, "f12"
    if (!isShort) return {};
    std::string caption(name);
    if (caption[0] >= 'a') caption[0] = static_cast<char>(caption[0] - 'a' + 'A');
    return caption;
}

} // namespace GameFramework
