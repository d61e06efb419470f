type Colour = readonly [red: number, green: number, blue: number];

/** A picture of one colour as a file that somebody chooses. It is a bitmap, whose bytes grow with its pixels. */
export const makePicture = (name: string, [red, green, blue]: Colour, width: number, height: number) => {
  const headerSize = 54;
  const rowSize = Math.ceil((width * 3) / 4) * 4;
  const row = Buffer.alloc(rowSize, Buffer.from([blue, green, red]));
  const file = Buffer.concat([Buffer.alloc(headerSize), ...Array.from({ length: height }, () => row)]);
  file.write('BM');
  file.writeUInt32LE(file.length, 2);
  file.writeUInt32LE(headerSize, 10);
  file.writeUInt32LE(40, 14);
  file.writeUInt32LE(width, 18);
  file.writeUInt32LE(height, 22);
  file.writeUInt16LE(1, 26);
  file.writeUInt16LE(24, 28);
  return { name, mimeType: 'image/bmp', buffer: file };
};
