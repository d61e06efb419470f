/**
 * Turns a Look into the text of an SVG portrait. drawFace picks the colours, prepares the shapes
 * that the head calls for and stacks them in one template, where later shapes cover earlier ones.
 * A scarf changes the most: it takes the place of neck, ears and hair. Nothing is drawn by chance,
 * so the same look gives the same picture.
 */
const SKINS = [
  { skin: '#f3cda8', shade: '#e3b188' },
  { skin: '#e9b88f', shade: '#d49c70' },
  { skin: '#d9a177', shade: '#c0855a' },
] as const;
/**
 * The first one also colours the brows above a scarf, where the hair itself isn't seen.
 */
const HAIRS = ['#2a201d', '#4b2f21', '#7a4a2a', '#8e8b88'] as const;
const CLOTHS = [
  { cloth: '#2f7680', fold: '#245d66' },
  { cloth: '#a84c5c', fold: '#8c3b4a' },
  { cloth: '#e6dccb', fold: '#cdbfa8' },
  { cloth: '#4a5a94', fold: '#3a4877' },
  { cloth: '#7b5a8c', fold: '#644873' },
] as const;
const WALLS = ['#d5e8e6', '#fae3b4', '#dde3f3', '#f3dbe0', '#e4ead2', '#e8e0ef'] as const;

/** Colours are numbers in the lists above, counted round. */
export type Look = {
  /**
   * Each value but 'scarf' needs a shape in BEHIND, in HAIR or in both. 'receding' has one only
   * behind, 'short' and 'curly' only over the forehead.
   */
  head: 'scarf' | 'long' | 'bob' | 'bun' | 'short' | 'curly' | 'receding';
  beard?: 'full' | 'moustache';
  glasses?: boolean;
  /** A doctor's white coat; all others wear the colour of their clothes. */
  coat?: boolean;
  skin: number;
  hair: number;
  cloth: number;
  wall: number;
};

/**
 * Among three skins, index 4 gives the second, as 4 % 3 is 1. The index must be whole and not
 * negative: -1 stays -1 and finds nothing.
 */
const pick = <T>(list: readonly T[], index: number): T => list[index % list.length] as T;

/** What lies behind the shoulders. */
const BEHIND: Partial<Record<Look['head'], string>> = {
  long: 'M58 118C52 56 92 34 128 34s76 22 70 84l8 92c-30 18-126 18-156 0z',
  bob: 'M56 120C52 56 92 34 128 34s76 22 72 86c2 30-2 50-14 62H70c-12-12-16-32-14-62z',
  receding: 'M76 136C56 110 64 84 99 75h58c35 9 43 35 23 61z',
  bun: 'M128 22a24 24 0 1 1 0 48 24 24 0 0 1 0-48z',
};

/** What lies over the forehead. */
const HAIR: Partial<Record<Look['head'], string>> = {
  long: 'M70 128C62 70 96 44 128 44s68 24 58 84c-6-26-26-40-46-58-14 26-48 34-70 58z',
  bob: 'M68 130C62 66 98 44 130 44s64 26 58 86c-4-18-8-28-16-38-30 4-66 0-86-12-8 16-14 30-18 50z',
  bun: 'M72 120C62 66 98 46 128 46s66 20 56 74c-6-26-28-42-56-42s-50 16-56 42z',
  short: 'M72 118c-12-46 14-74 52-76 44-4 74 22 60 76-4-14-8-22-14-30-28 4-54 0-74-14-10 12-20 24-24 44z',
  curly:
    'M74 118c-14-6-16-24-6-34-4-16 8-30 22-30 6-14 24-18 36-10 12-10 32-6 38 8 16 0 26 16 22 30 10 12 8 30-6 36-2-14-8-24-16-30-24 6-50 6-72 0-10 6-16 16-18 30z',
};

/** A made-up portrait as SVG: flat, so that it is still somebody at the size of a fingertip. */
export const drawFace = (look: Look): string => {
  const { skin, shade } = pick(SKINS, look.skin);
  const { cloth, fold } = pick(CLOTHS, look.cloth);
  const hair = pick(HAIRS, look.hair);
  const ink = '#2b2523';
  const isCovered = look.head === 'scarf';
  const behind = BEHIND[look.head];
  // With a coat the colour of the clothes shows only at the collar. Under a scarf they take the
  // darker `fold`, or they would merge with the drape, which has the colour of the cloth.
  const clothes = look.coat
    ? `<path fill="#fbfcfc" d="M22 256c0-40 40-54 82-60h48c42 6 82 20 82 60z"/>
       <path fill="${cloth}" d="M98 196l30 46 30-46z"/>
       <path fill="none" stroke="#cfd8da" stroke-width="4" d="M94 197l34 52 34-52"/>`
    : `<path fill="${isCovered ? fold : cloth}" d="M22 256c0-40 40-54 82-60h48c42 6 82 20 82 60z"/>`;
  // The scarf, long hair and the bob cover the ears.
  const hasEars = !['scarf', 'long', 'bob'].includes(look.head);
  const ears = `<circle cx="75" cy="128" r="11" fill="${shade}"/><circle cx="181" cy="128" r="11" fill="${shade}"/>`;
  const neck = `<path fill="${shade}" d="M106 168h44v30c0 10-10 18-22 18s-22-8-22-18z"/>`;
  const scarf = `
    <path fill="${cloth}" d="M52 122C46 56 92 28 128 28s82 28 76 94c-2 40-10 64-24 84H76c-14-20-22-44-24-84z"/>
    <path fill="${fold}" d="M72 118c0-48 26-66 56-66s56 18 56 66z"/>`;
  // Comes after the face in the template and closes over the chin, while the hood above is drawn
  // before the face and frames it.
  const drape = `
    <path fill="${cloth}" d="M70 156c12 22 30 33 58 33s46-11 58-33l20 62c-26 26-130 26-156 0z"/>
    <path fill="none" stroke="${fold}" stroke-width="5" stroke-linecap="round" d="M74 196c30 22 70 24 104 2M66 214c26 14 50 18 74 16"/>`;
  // A moustache also moves the mouth from 160 down to 164 at the end of the template, which leaves
  // room between them.
  const beard =
    look.beard === 'full'
      ? `<path fill="${hair}" d="M75 122c3 14 7 24 15 28 22-10 54-10 76 0 8-4 12-14 15-28 2 44-22 72-53 72s-55-28-53-72z"/>`
      : look.beard === 'moustache'
        ? `<path fill="${hair}" d="M102 156c8-12 20-13 26-8 6-5 18-4 26 8-10 3-18 1-26-1-8 2-16 4-26 1z"/>`
        : '';
  // Each lens is centred on an eye: 84 plus half of 38 is 103, and 108 plus half of 32 is 124. The
  // eyes are drawn later, so the white of the lens doesn't dim them.
  const glasses = `
    <g fill="#fff" fill-opacity=".3" stroke="${ink}" stroke-width="5">
      <rect x="84" y="108" width="38" height="32" rx="14"/><rect x="134" y="108" width="38" height="32" rx="14"/>
    </g>
    <path stroke="${ink}" stroke-width="5" d="M122 121h12"/>`;

  // The order of the shapes is their depth, from the wall to the features. The group is enlarged
  // around the middle: x 128 stays at 128 * 1.1 - 12.8 = 128, and the lower edge of the clothes,
  // 256, lands at 257.6, so no gap shows below. A head without a shape in HAIR gets an empty path,
  // which draws nothing.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256">
    <rect width="256" height="256" fill="${pick(WALLS, look.wall)}"/>
    <g transform="translate(-12.8 -24) scale(1.1)">
    ${behind ? `<path fill="${hair}" d="${behind}"/>` : ''}
    ${isCovered ? scarf : ''}
    ${clothes}
    ${isCovered ? '' : neck}
    ${hasEars ? ears : ''}
    <path fill="${skin}" d="M76 112c0-62 104-62 104 0 0 52-24 76-52 76s-52-24-52-76z"/>
    ${beard}
    ${isCovered ? drape : `<path fill="${hair}" d="${HAIR[look.head] ?? ''}"/>`}
    ${look.glasses ? glasses : ''}
    <g fill="${ink}"><ellipse cx="103" cy="124" rx="6" ry="7.5"/><ellipse cx="153" cy="124" rx="6" ry="7.5"/></g>
    <g fill="none" stroke-linecap="round" stroke-width="5">
      <path stroke="${isCovered ? HAIRS[0] : hair}" d="M92 106c6-5 15-5 21-1M143 105c6-4 15-4 21 1"/>
      <path stroke="${shade}" d="M128 128c-2 8-4 12 2 14"/>
      <path stroke="#a23f3f" d="M113 ${look.beard === 'moustache' ? 164 : 160}c9 9 21 9 30 0"/>
    </g>
    </g>
  </svg>`;
};
