#pragma once
#include "engine/data/MapValue.h"
#include "engine/data/Record.h"

struct AssetFile;

ENUM(MeshAxis, x, y, z)

// A cross-section of a shape: [position, width, depth, shift]. `position` is its place along the shape. `depth` is its
// size at a right angle to the width, and `shift` moves it in that direction; both may be left out.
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
    float width = 0; // 0 for the width of the whole tube
};
template<> struct ValueTraits<PathPoint> {
    static bool Read(PathPoint& point, const Json& json, ReadContext& context);
    static void Write(const PathPoint& point, JsonWriter& writer);
};

// One color, or several from one end of a part to the other. A name is one of the recipe's own "colors", or of the
// palette.
struct Paint {
    std::vector<Color> colors;

    // `place` is 0 at the first color, 1 at the last one. White if there are no colors.
    Color At(float place) const;
};
template<> struct ValueTraits<Paint> {
    static bool Read(Paint& paint, const Json& json, ReadContext& context);
    static void Write(const Paint& paint, JsonWriter& writer);
};

// Repeats a part. Each copy is moved, turned and scaled relative to the one before, around the origin of the space in
// which the part's `at` stands. The numbers with "By" say how far each copy may differ from that at random.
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
    // A part has one of these forms; the fields below change it.
    Vec3 box, ball, stone, cylinder, capsule; // width, height and depth, around the middle
    std::vector<Ring> lathe;                  // rings along y
    std::vector<Ring> loft;                   // rings along z
    std::vector<PathPoint> tube;
    std::vector<Vec2> sheet; // an outline in x and y
    std::vector<Vec2> fin;   // an outline in z and y

    int detail = 0; // steps from ring to ring, subdivisions of a ball, bands of a bent sheet; 0 for a usual number
    int sides = 8;
    float square = 0;          // shape of cross-sections: 0 is round, 1 is square
    std::vector<Vec2> profile; // a cross-section of its own, with numbers from -0.5 to 0.5
    float width = 0.1f;        // of a tube
    bool round = false;        // whether a tube has round ends
    float thickness = 0;       // of a sheet or fin
    float bevel = 0;           // of a box
    float taper = 1;           // width of the top, as part of the width of the bottom
    float fold = 0;            // how steeply both halves of a sheet rise from its middle line
    float bend = 0;            // degrees that the top leans forward, in an arc
    float rough = 0;           // metres by which points are moved at random
    int seed = 0;

    std::vector<PartRecipe> parts;
    std::string use;                     // all parts of another recipe
    std::map<std::string, Paint> colors; // replace the ones in that recipe's own "colors"

    Vec3 at, turn;
    Vec3 scale = Vec3::One;
    RepeatRecipe repeat;
    bool mirror = false; // adds the same part on the other side of x = 0; "_R" in names becomes "_L"

    Paint color;
    MeshAxis along = MeshAxis::y; // the axis along which several colors follow each other
    bool bands = false;           // whether several colors have hard borders
    Paint top;                    // color of sides that face the sky, for snow or moss
    float tint = 0.03f;           // how different the colors of the part's sides are
    bool smooth = false;          // round, without visible sides
    float glow = 0;               // how much the part shines by itself, 0 to 1
    float sway = 0;               // how much the wind moves the part's far end

    std::string bone;              // makes the part a bone with its joint at `at`; "#" becomes the copy's number
    std::vector<std::string> skin; // the part bends along these bones, from joint to joint
    float soft = 0.5f;             // share of the way between two joints that takes part in a bend
};

struct MeshRecipe {
    RECORD(MeshRecipe)
    std::map<std::string, Paint> colors; // names for colors; recipes that use this one can replace these
    std::vector<PartRecipe> parts;
    float shade = 0.5f;  // darkness of corners and hollows, 0 to 1
    bool ground = false; // whether the model stands on ground, which darkens its lower parts
};

// Reads a record that contains parts and their colors. False when nothing in the file is usable.
bool ReadRecipe(const AssetFile& file, const RecordType& type, void* recipe);
