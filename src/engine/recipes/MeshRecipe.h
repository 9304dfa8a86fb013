#pragma once
#include "engine/data/MapValue.h"
#include "engine/data/Record.h"

struct AssetFile;

ENUM(MeshAxis, x, y, z)

// A cross-section on the way along a shape: [position, width, depth, shift], of which the last two may be left
// out. Depth lies across the width, and the shift goes that way too.
struct Ring {
    float position = 0, width = 0, depth = 0, shift = 0;
};
template<> struct ValueTraits<Ring> {
    static bool Read(Ring& ring, const Json& json, ReadContext& context);
    static void Write(const Ring& ring, JsonWriter& writer);
};

// A point of a tube: [x, y, z], or [x, y, z, width].
struct PathPoint {
    Vec3 position;
    float width = 0; // 0: that of the whole tube
};
template<> struct ValueTraits<PathPoint> {
    static bool Read(PathPoint& point, const Json& json, ReadContext& context);
    static void Write(const PathPoint& point, JsonWriter& writer);
};

// One color, or several from one end to the other. Names are those of the recipe's own "colors" or of the palette.
struct Paint {
    std::vector<Color> colors;

    // `place` is 0 at the first color, 1 at the last; white without any.
    Color At(float place) const;
};
template<> struct ValueTraits<Paint> {
    static bool Read(Paint& paint, const Json& json, ReadContext& context);
    static void Write(const Paint& paint, JsonWriter& writer);
};

// More of a part: each copy is moved, turned and scaled against the one before, around the place that `at` is
// measured from. The numbers with "By" say how far each copy may stray at random.
struct RepeatRecipe {
    RECORD(RepeatRecipe)
    int count = 1;
    Vec3 move, turn;
    float scale = 1;
    Vec3 moveBy, turnBy;
    float scaleBy = 0;
};

struct PartRecipe;
template<> struct ValueTraits<PartRecipe> {
    static bool Read(PartRecipe& part, const Json& json, ReadContext& context);
    static void Write(const PartRecipe& part, JsonWriter& writer);
};

// A form with its color, or a group of parts.
struct PartRecipe {
    RECORD(PartRecipe)
    // The form is one of these, changed by what follows.
    Vec3 box, ball, stone, cylinder, capsule; // width, height and depth, around the middle
    std::vector<Ring> lathe;                  // rings along y
    std::vector<Ring> loft;                   // rings along z
    std::vector<PathPoint> tube;
    std::vector<Vec2> sheet; // an outline in x and y
    std::vector<Vec2> fin;   // an outline in z and y

    int detail = 0; // steps from ring to ring, subdivisions of a ball, bands of a bent sheet; 0 chooses well
    int sides = 8;
    float square = 0;          // how much round cross-sections are like squares
    std::vector<Vec2> profile; // another cross-section, within -0.5 to 0.5
    float width = 0.1f;        // of a tube
    bool round = false;        // ends of a tube
    float thickness = 0;       // of a sheet or fin
    float bevel = 0;           // of a box
    float taper = 1;           // how wide the top is
    float fold = 0;            // how steeply both halves of a sheet rise from its middle line
    float bend = 0;            // degrees that the top leans forward, in an arc
    float rough = 0;           // metres by which points are moved at random
    int seed = 0;

    std::vector<PartRecipe> parts;
    std::string use;                     // all parts of another recipe
    std::map<std::string, Paint> colors; // in place of those that it names in its own "colors"

    Vec3 at, turn;
    Vec3 scale = Vec3::One;
    RepeatRecipe repeat;
    bool mirror = false; // the same on the other side of x = 0; "_R" in names becomes "_L"

    Paint color;
    MeshAxis along = MeshAxis::y; // the way that several colors go
    bool bands = false;           // several colors with hard borders
    Paint top;                    // of what faces the sky: snow, moss
    float tint = 0.03f;           // how different its sides are
    bool smooth = false;          // round, without visible sides
    float glow = 0;               // 1 shines by itself
    float sway = 0;               // how much its far end gives way to the wind

    std::string bone;              // makes it a bone with its joint at `at`; "#" is the number of the copy
    std::vector<std::string> skin; // bends along these bones, from joint to joint
    float soft = 0.5f;             // how much of the way between two joints takes part in a bend
};

struct MeshRecipe {
    RECORD(MeshRecipe)
    std::map<std::string, Paint> colors; // names for colors that whoever uses the recipe may change
    std::vector<PartRecipe> parts;
    float shade = 0.5f;  // darkness of corners and hollows
    bool ground = false; // stands on ground that takes light away
};

// Reads a record that has parts with their colors in it. False when the file holds nothing usable.
bool ReadRecipe(const AssetFile& file, const RecordType& type, void* recipe);
