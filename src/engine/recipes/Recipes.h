#pragma once
// Models and pictures are written as small recipes. Both functions are safe on any thread, give the same
// bytes for the same file on every machine, and keep what took long for the next start.

struct AssetFile;
struct Image;
struct MeshData;

// *.mesh.json, described in data/Look.md. False when nothing usable is in it; mistakes are reported.
// Models have no textures: `uv` says how much a vertex shines by itself, and how much the wind moves it.
bool BuildMesh(const AssetFile& file, MeshData& mesh);
// *.svg, where "@sand" stands for that color of the palette and href="painting:Paintings/Harbor" for a picture of
// models, *.painting.json, which can also be had alone.
bool BuildImage(const AssetFile& file, Image& image);
