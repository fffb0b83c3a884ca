// Runs in the browser, which turns shaders into fast code for the processor, also without a graphics card.

const tile = 128;
/** Where a pixel is looked at, one place after the other: edges become smooth. */
const places = [
  [-0.25, -0.12],
  [0.12, -0.37],
  [0.37, 0.25],
  [-0.12, 0.37],
  [0.03, 0.04],
  [-0.4, 0.15],
  [0.3, -0.1],
  [-0.05, -0.3],
];

function programOf(gl, source) {
  const program = gl.createProgram();
  const parts = [
    [gl.VERTEX_SHADER, '#version 300 es\nin vec2 corner; void main() { gl_Position = vec4(corner, 0, 1); }'],
    [gl.FRAGMENT_SHADER, source],
  ];
  for (const [kind, text] of parts) {
    const shader = gl.createShader(kind);
    gl.shaderSource(shader, text);
    gl.compileShader(shader);
    if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS)) throw new Error(gl.getShaderInfoLog(shader));
    gl.attachShader(program, shader);
  }
  gl.linkProgram(program);
  if (!gl.getProgramParameter(program, gl.LINK_STATUS)) throw new Error(gl.getProgramInfoLog(program));
  // biome-ignore lint/correctness/useHookAtTopLevel: WebGL knows nothing of React.
  gl.useProgram(program);
  return program;
}

function prepared(source) {
  const gl = new OffscreenCanvas(tile, tile).getContext('webgl2');
  gl.getExtension('EXT_color_buffer_float');
  const program = programOf(gl, source);
  gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
  gl.bufferData(gl.ARRAY_BUFFER, new Float32Array([-1, -1, 3, -1, -1, 3]), gl.STATIC_DRAW);
  const corner = gl.getAttribLocation(program, 'corner');
  gl.enableVertexAttribArray(corner);
  gl.vertexAttribPointer(corner, 2, gl.FLOAT, false, 0, 0);
  gl.bindTexture(gl.TEXTURE_2D, gl.createTexture());
  const texture = gl.getParameter(gl.TEXTURE_BINDING_2D);
  gl.texStorage2D(gl.TEXTURE_2D, 1, gl.RGBA32F, tile, tile);
  gl.bindFramebuffer(gl.FRAMEBUFFER, gl.createFramebuffer());
  gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0);
  gl.viewport(0, 0, tile, tile);
  return { gl, program };
}

/** A large shader takes longer to get ready than to run: views of one place share it. */
let last = {};

/** Four numbers a pixel: linear light, and how far away it comes from. They come as text, the only way out of the browser. */
globalThis.paint = (source, size, numbers, rounds) => {
  if (source !== last.source) last = { source, ...prepared(source) };
  const { gl, program } = last;
  const at = (name) => gl.getUniformLocation(program, name);
  for (let index = gl.getProgramParameter(program, gl.ACTIVE_UNIFORMS) - 1; index >= 0; index--) {
    const { name, type } = gl.getActiveUniform(program, index);
    if (type === gl.FLOAT) gl.uniform1f(at(name), 0);
  }
  for (const [name, value] of Object.entries(numbers)) gl.uniform1f(at(name), value);
  gl.uniform1f(at('_size'), size);

  const sum = new Float32Array(size * size * 4);
  const pixels = new Float32Array(tile * tile * 4);
  for (let round = 0; round < rounds; round++) {
    gl.uniform2f(at('_off'), ...places[round % places.length]);
    gl.uniform1f(at('turn'), round);
    for (let y = 0; y < size; y += tile) {
      for (let x = 0; x < size; x += tile) {
        gl.uniform2f(at('_tile'), x, y);
        gl.drawArrays(gl.TRIANGLES, 0, 3);
        gl.readPixels(0, 0, tile, tile, gl.RGBA, gl.FLOAT, pixels);
        for (let row = 0; row < tile && y + row < size; row++)
          for (let column = 0; column < tile * 4 && x * 4 + column < size * 4; column++)
            sum[((size - 1 - y - row) * size + x) * 4 + column] += pixels[row * tile * 4 + column] / rounds;
      }
    }
  }
  const bytes = new Uint8Array(sum.buffer);
  let text = '';
  for (let from = 0; from < bytes.length; from += 32768)
    text += String.fromCharCode(...bytes.subarray(from, from + 32768));
  return btoa(text);
};
