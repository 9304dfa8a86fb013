#pragma once
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"
#include <array>
#include <map>

class MeshRenderer;
class Template;

// A model with bones of its own, shown in place of a figure's look. The model's bones follow the figure's bones of the
// same names, so people can be broad, bent or long-armed and still use the animations that all figures share. The models
// are templates in data/CharacterRedesignV2/Visuals. A figure without such a model stays as it is, and costs nothing.
class VisualOverlay : public Component {
    COMPONENT(VisualOverlay, Component)
public:
    static constexpr int LateOrder = 10000; // after everything that moves the figure

    // Lays the model of that name over a figure, in place of an earlier one. `outfit` is one of the renderers of the
    // figure: the model is visible when the outfit would be. With `followOutfit`, clothes that have a model of their own
    // come before the name. Returns none if the figure has no model.
    static VisualOverlay* Attach(Object& figure, MeshRenderer& outfit, std::string_view name,
                                 bool followOutfit);
    // The name of an object's model: "Swamp Daughter NPC(Clone)" has "SwampDaughter_NPC".
    static std::string Normalize(std::string name);

    // From now on, the item that the figure offers in this hand lies on the model's palm.
    void BindOfferedItem(Object& item, const Object& hand);

protected:
    void OnLateFrame() override;
    void OnDestroy() override;

private:
    struct Link {
        Ref<Object> source, target; // a bone of the figure and one of the model
        Quat turn;                  // from the rotation of the one to that of the other, at rest
        bool isBody = false;
    };
    struct Limb {
        Ref<Object> upper, lower, end;
        bool IsWhole() const { return upper && lower && end; }
        Vec3 Upper() const; // directions
        Vec3 Lower() const;
    };
    struct RestBone {
        Ref<Object> object;
        Vec3 position; // like the rotation, relative to the figure
        Quat rotation;
    };
    using RestPose = std::map<std::string, RestBone>;

    void Rebuild(const Template& visual);
    void Fit();
    RestPose FindRestPose() const;
    bool IsMirrored(const RestPose& rest) const;
    void LinkBones(Object& target, const RestPose& rest, bool isMirrored);

    void Follow();
    void RelaxArms();
    void TellSize();
    void HoldOfferedItem();

    std::string _current;                      // the name of the present model
    std::vector<Ref<MeshRenderer>> _originals; // of the figure, hidden by the model
    std::vector<Ref<MeshRenderer>> _replacements;
    Ref<MeshRenderer> _outfit;
    Ref<Object> _visual;
    std::vector<Link> _links; // parents first

    bool _relaxStandingNpc = false;
    std::array<Limb, 2> _arms, _legs;

    Ref<Object> _offeredItem, _offerHand, _offerTip, _offerSocket;
    Ref<MeshRenderer> _offeredMesh;
};
