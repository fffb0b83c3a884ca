/** A sound of two sides as a WAV file. What goes beyond -1 and 1 is cut off. */
export function wav(sides: readonly [Float32Array, Float32Array], rate: number): Buffer {
  const size = sides[0].length * 4;
  const file = Buffer.alloc(44 + size);
  file.write('RIFF', 0);
  file.writeUInt32LE(36 + size, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(2, 22);
  file.writeUInt32LE(rate, 24);
  file.writeUInt32LE(rate * 4, 28);
  file.writeUInt16LE(4, 32);
  file.writeUInt16LE(16, 34);
  file.write('data', 36);
  file.writeUInt32LE(size, 40);
  for (const [side, samples] of sides.entries()) {
    for (const [at, value] of samples.entries()) {
      file.writeInt16LE(Math.round(Math.max(-1, Math.min(1, value)) * 32_000), 44 + at * 4 + side * 2);
    }
  }
  return file;
}
