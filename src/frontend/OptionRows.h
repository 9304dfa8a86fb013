#pragma once
#include "engine/platform/Window.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

class Button;
class Label;
class Picture;
class Slider;
class TextField;
class Toggle;

// A row of the options screen. Its icon, its title and the names of its choices follow from its option: the picture
// GuideUI/FOVOption, the texts "Option FOV" and "Option ShadowQuality 0".
class OptionRow : public Component {
    COMPONENT(OptionRow, Component)
protected:
    void OnCreate() override;
    void OnEnable() override { Show(); }
    virtual void Show() {}

    std::string _option;

private:
    Ref<Label> _title;
    Ref<Picture> _icon;
};

// A number, set by a slider or typed.
class NumberRow : public OptionRow {
    COMPONENT(NumberRow, OptionRow)
protected:
    void OnCreate() override;
    void Show() override;

private:
    void OnTyped(const std::string& text);

    Ref<Slider> _slider;
    Ref<TextField> _field;
    std::string _format = "{0:F2}";
};

class SwitchRow : public OptionRow {
    COMPONENT(SwitchRow, OptionRow)
protected:
    void OnCreate() override;
    void Show() override;

    // Reads the option; a row that switches something else overrides this.
    virtual bool IsOn() const;
    virtual void Switch(bool on);

private:
    Ref<Toggle> _toggle;
};

// One of several choices, between two arrows.
class ChoiceRow : public OptionRow {
    COMPONENT(ChoiceRow, OptionRow)
protected:
    void OnCreate() override;
    void Show() override;

    // The names of the option's choices, never empty. A row with choices of its own overrides this.
    virtual std::vector<std::string> Choices() const;
    virtual int Chosen() const;
    virtual void Choose(int index);

private:
    void Step(int by);

    Ref<Label> _text;
    Ref<Button> _previous, _next;
};

// The resolutions that the screen offers. A new one is applied only by the button beside the row, because that takes a
// while.
class ResolutionRow : public ChoiceRow {
    COMPONENT(ResolutionRow, ChoiceRow)
protected:
    void OnCreate() override;
    void OnEnable() override;
    void Show() override;
    std::vector<std::string> Choices() const override;
    int Chosen() const override { return _chosen; }
    void Choose(int index) override { _chosen = index; }

private:
    Ref<Button> _apply;
    std::vector<Window::Resolution> _resolutions;
    int _chosen = 0, _applied = 0;
};

// Chooses the microphone that voices are recorded from.
class MicrophoneRow : public ChoiceRow {
    COMPONENT(MicrophoneRow, ChoiceRow)
protected:
    void OnEnable() override { WatchDevices(); }
    std::vector<std::string> Choices() const override;
    int Chosen() const override;
    void Choose(int index) override;

private:
    Routine WatchDevices();
};
