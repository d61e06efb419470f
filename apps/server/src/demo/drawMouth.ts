/** How a photo was taken. Angles in degrees: at 0 the camera looks at the front teeth. */
export type MouthView = {
  from?: number;
  /** How far the jaws are apart, in the drawing's units. */
  open?: number;
  /** Looks into one jaw, with a mirror. */
  jaw?: 'upper' | 'lower';
  /** 1 shows the whole mouth. */
  zoom?: number;
  /** The colour of the teeth. */
  colour?: 'yellow' | 'white' | 'bright';
  /** Upper teeth that are gone, counted from the middle: -1 is the patient's right front tooth. */
  missing?: readonly number[];
};

const WIDTH = 400;
const HEIGHT = 300;
const COLOURS = {
  yellow: ['#e9d9a4', '#c9ac63'],
  white: ['#f6f0df', '#dccfb0'],
  bright: ['#ffffff', '#dfe6ea'],
} as const;

/** Width and height of each tooth, from the middle to the last molar. */
const TEETH = [
  [43, 54],
  [34, 47],
  [38, 53],
  [35, 45],
  [34, 42],
  [47, 40],
  [45, 37],
] as const;
/** The radius of the arch in which the teeth stand. */
const RADIUS = 190;

const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** The places of both halves of a jaw, the farthest from the middle first: what is nearer covers them. */
const places = TEETH.flatMap(([width, height], index) => {
  const before = TEETH.slice(0, index).reduce((sum, [wide]) => sum + wide, 0);
  const angle = (before + width / 2) / RADIUS;
  return [index + 1, -index - 1].map((place) => ({ place, width, height, angle: Math.sign(place) * angle }));
});

const fromOutside = ({ from = 0, open = 0, missing = [] }: MouthView): string => {
  const visible = places
    .map((tooth) => ({ ...tooth, turned: tooth.angle - radians(from) }))
    .filter(({ turned }) => Math.cos(turned) > 0.12)
    .toSorted((a, b) => Math.cos(a.turned) - Math.cos(b.turned));
  const drawTooth =
    (isUpper: boolean) =>
    ({ width, height, turned }: (typeof visible)[number]) => {
      const depth = Math.cos(turned);
      const wide = width * (0.1 + 0.9 * depth);
      const x = WIDTH / 2 + RADIUS * (Math.sin(turned) + Math.sin(radians(from)) * 0.35);
      const bite = HEIGHT / 2 - 10 * (1 - depth) + (isUpper ? -open / 2 : open / 2 + 1);
      const tall = height * (0.8 + 0.2 * depth) * (isUpper ? 1.25 : -1.1);
      const [left, right] = [x - wide / 2, x + wide / 2];
      return `<path fill="url(#${isUpper ? 'upper' : 'lower'})" stroke="#8d5a4d" stroke-opacity=".45" d="
      M${left + 1} ${bite - tall * 0.12}Q${left + 1} ${bite} ${left + wide * 0.2} ${bite}H${right - wide * 0.2}
      Q${right - 1} ${bite} ${right - 1} ${bite - tall * 0.12}L${right - wide * 0.04} ${bite - tall * 0.7}
      Q${x} ${bite - tall * 1.3} ${left + wide * 0.04} ${bite - tall * 0.7}Z"/>`;
    };
  return `
    <rect width="${WIDTH}" height="${HEIGHT}" fill="url(#gum)"/>
    <ellipse cx="${WIDTH / 2}" cy="${HEIGHT / 2 - 4}" rx="198" ry="${26 + open / 2}" fill="#2c0f12"/>
    ${visible.map(drawTooth(false)).join('')}
    ${visible
      .filter(({ place }) => !missing.includes(place))
      .map(drawTooth(true))
      .join('')}`;
};

const intoJaw = ({ jaw }: MouthView): string => {
  const along = ({ place, angle, width }: (typeof places)[number]) => {
    const [x, y] = [WIDTH / 2 + 116 * Math.sin(angle), 232 - 180 * Math.cos(angle)];
    const [wide, deep] = [width * 0.42, [10, 9, 11, 15, 15, 19, 18][Math.abs(place) - 1] as number];
    return `<g transform="translate(${x} ${y}) rotate(${(angle * 180) / Math.PI})">
      <rect x="${-wide}" y="${-deep}" width="${wide * 2}" height="${deep * 2}" rx="${deep * 0.75}" fill="url(#upper)"
        stroke="#8d5a4d" stroke-opacity=".5"/>
      ${deep > 11 ? `<path d="M${-wide * 0.5} 0H${wide * 0.5}M0 ${-deep * 0.5}V${deep * 0.5}" stroke="#9a7a4a" stroke-opacity=".55" stroke-width="2" stroke-linecap="round"/>` : ''}
    </g>`;
  };
  const inside =
    jaw === 'upper'
      ? `<path d="M200 92v150M170 112q30 14 60 0M164 132q36 14 72 0" fill="none" stroke="#a9525c" stroke-opacity=".5" stroke-width="4"/>`
      : `<path d="M122 300c0-110 24-170 78-170s78 60 78 170z" fill="#c9606b"/><path d="M200 150v150" stroke="#a3424e" stroke-width="3"/>`;
  const drawing = `<rect width="${WIDTH}" height="${HEIGHT}" fill="#4a1b20"/>
    <path d="M52 300C44 120 96 22 200 22s156 98 148 278z" fill="url(#gum)"/>${inside}${places.map(along).join('')}`;
  return jaw === 'upper' ? drawing : `<g transform="rotate(180 200 150)">${drawing}</g>`;
};

/** A made-up photo of a mouth as SVG, as dentists take them before and after a treatment. */
export const drawMouth = (view: MouthView): string => {
  const [light, dark] = COLOURS[view.colour ?? 'white'];
  const { zoom = 1 } = view;
  const [width, height] = [WIDTH / zoom, HEIGHT / zoom];
  const shade = (id: string, y1: number) => `<linearGradient id="${id}" x1="0" x2="0" y1="${y1}" y2="${1 - y1}">
    <stop stop-color="${dark}"/><stop offset=".55" stop-color="${light}"/></linearGradient>`;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}"
      viewBox="${(WIDTH - width) / 2} ${(HEIGHT - height) / 2} ${width} ${height}">
    <radialGradient id="gum" r=".75"><stop stop-color="#d9737c"/><stop offset="1" stop-color="#9c3d49"/></radialGradient>
    ${shade('upper', 0)}${shade('lower', 1)}
    ${view.jaw ? intoJaw(view) : fromOutside(view)}
  </svg>`;
};
