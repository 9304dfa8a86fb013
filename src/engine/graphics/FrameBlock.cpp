#include "engine/graphics/FrameBlock.h"
#include "engine/graphics/ShaderProgram.h"

int FrameBlocks::Add(const FrameBlock& block) {
    _blocks.push_back({block});
    return static_cast<int>(_blocks.size()) - 1;
}

void FrameBlocks::Upload() {
    if (!_buffer.Exists()) _buffer.Make();
    glBindBuffer(GL_UNIFORM_BUFFER, _buffer.Id());
    Gpu::FillBuffer(GL_UNIFORM_BUFFER, _blocks.data(), _blocks.size() * sizeof(Aligned));
}

void FrameBlocks::Use(int number) const {
    glBindBufferRange(GL_UNIFORM_BUFFER, ShaderProgram::FrameBlock, _buffer.Id(),
                      static_cast<GLintptr>(number * sizeof(Aligned)), sizeof(FrameBlock));
}
