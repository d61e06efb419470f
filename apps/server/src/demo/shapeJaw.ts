type Point = readonly [number, number, number];

/** In millimetres, from the middle to the last molar: along the jaw, across it, and out of the gum. */
const TEETH = [
  [8.5, 7, 10],
  [6.8, 6, 9],
  [7.6, 8, 10.5],
  [7, 9, 8.5],
  [6.8, 9, 8],
  [10.4, 11, 7.5],
  [9.8, 11, 7],
] as const;
const [ARCH_WIDTH, ARCH_DEPTH] = [26, 42];

/** A point of the arch, and the direction in which the jaw goes on there. */
const alongArch = (angle: number) => ({
  x: ARCH_WIDTH * Math.sin(angle),
  y: ARCH_DEPTH * Math.cos(angle),
  heading: Math.atan2(-ARCH_DEPTH * Math.sin(angle), ARCH_WIDTH * Math.cos(angle)),
});

/** Rounder than a box, and more angular than a ball. */
const bulge = (value: number) => Math.sign(value) * Math.abs(value) ** 0.6;

/** A made-up impression of a jaw, as scanners send it: a binary STL file. */
export const shapeJaw = (jaw: 'upper' | 'lower'): Buffer => {
  const triangles: Point[][] = [];
  /** `at` gives the point for two shares, from 0 to 1. */
  const addSurface = (columns: number, rows: number, at: (column: number, row: number) => Point) => {
    for (let column = 0; column < columns; column++) {
      for (let row = 0; row < rows; row++) {
        const corner = (right: number, down: number) => at((column + right) / columns, (row + down) / rows);
        triangles.push([corner(0, 0), corner(1, 0), corner(1, 1)], [corner(0, 0), corner(1, 1), corner(0, 1)]);
      }
    }
  };

  addSurface(72, 16, (along, around) => {
    const { x, y, heading } = alongArch((along - 0.5) * Math.PI * 1.04);
    // Both ends are closed.
    const thick = Math.min(1, (along * (1 - along) * 60) ** 0.5);
    const across = 7.5 * thick * bulge(Math.cos(around * -2 * Math.PI));
    const up = 7 * thick * bulge(Math.sin(around * -2 * Math.PI)) - 7;
    return [x - across * Math.sin(heading), y + across * Math.cos(heading), up];
  });
  for (const side of [-1, 1]) {
    let angle = 0;
    for (const [long, wide, tall] of TEETH) {
      const half = long / 2 / Math.hypot(ARCH_WIDTH * Math.cos(angle), ARCH_DEPTH * Math.sin(angle));
      const { x, y, heading } = alongArch(side * (angle + half));
      angle += half * 2;
      addSurface(14, 8, (around, height) => {
        const [turn, rise] = [around * 2 * Math.PI, (height - 0.5) * Math.PI];
        const a = (long / 2) * bulge(Math.cos(turn)) * bulge(Math.cos(rise));
        const b = (wide / 2) * bulge(Math.sin(turn)) * bulge(Math.cos(rise));
        const [cos, sin] = [Math.cos(heading), Math.sin(heading)];
        return [x + a * cos - b * sin, y + a * sin + b * cos, tall * bulge(Math.sin(rise))];
      });
    }
  }

  const file = Buffer.alloc(84 + triangles.length * 50);
  file.writeUInt32LE(triangles.length, 80);
  for (const [index, triangle] of triangles.entries()) {
    // Viewers work out the direction of each face from its corners, which come first here.
    const numbers = (jaw === 'lower' ? triangle : triangle.map(([x, y, z]) => [x, -y, -z])).flat();
    for (const [place, number] of numbers.entries()) file.writeFloatLE(number, 84 + index * 50 + 12 + place * 4);
  }
  return file;
};
