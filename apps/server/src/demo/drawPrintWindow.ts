/** A window for printing, with the list of printers marked, as SVG. */
export const drawPrintWindow = (): string => {
  // The corner radius is half the height, so each bar has round ends. Without a colour it is a
  // pale grey line of text.
  const line = (x: number, y: number, width: number, colour = '#eceae4') =>
    `<rect x="${x}" y="${y}" width="${width}" height="14" rx="7" fill="${colour}"/>`;
  // The indent repeats every three rows and the width shrinks by as much, so all rows end at x
  // 400. Row 4 starts at x 100, y 318 and is 300 wide.
  const rows = Array.from({ length: 7 }, (_, row) => line(70 + (row % 3) * 30, 150 + row * 42, 330 - (row % 3) * 30));
  // Each printer is a short bar on the left and a longer one beside it, at y 250, 310 and 370.
  const choices = [0, 1, 2].map((row) => line(640, 250 + row * 60, 90) + line(520, 250 + row * 60, 60, '#cfd8da'));
  // Later shapes cover earlier ones, so the page comes first. The orange frame leaves 12 units
  // around the printer box on each side.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 560">
    <rect width="800" height="560" fill="#c9d3d4"/>
    <rect x="30" y="30" width="740" height="500" rx="22" fill="#ffffff"/>
    <path d="M30 96V52a22 22 0 0 1 22-22h696a22 22 0 0 1 22 22v44z" fill="#1e474d"/>
    ${line(610, 56, 130, '#45a9b8')}
    <rect x="50" y="116" width="400" height="394" rx="8" fill="#ffffff" stroke="#dcd9d1" stroke-width="3"/>
    ${rows.join('')}
    <rect x="492" y="126" width="256" height="64" rx="12" fill="#ffffff" stroke="#2f7680" stroke-width="4"/>
    ${line(600, 151, 124, '#2f7680')}
    <path d="M516 151l14 14 14-14" fill="none" stroke="#2f7680" stroke-width="5"/>
    <rect x="480" y="114" width="280" height="88" rx="20" fill="none" stroke="#c2410c" stroke-width="7"/>
    ${choices.join('')}
    <rect x="610" y="452" width="130" height="48" rx="10" fill="#2f7680"/>
  </svg>`;
};
