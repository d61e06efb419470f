import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import sharp from 'sharp';
import { root } from './run.mjs';

/*
 * Draws the phones' icons anew, from the one that browsers show: `node tools/drawIcons.mjs`. The phones' build makes
 * all smaller sizes from them.
 */

const drawing = readFileSync(join(root, 'apps/clinic/public/icon.svg'), 'utf8');
/** A square with the tooth in its middle. */
const around = (size) => `${32 - size / 2} ${33 - size / 2} ${size} ${size}`;
const withoutGround = drawing.replace(/<rect[^>]*>/, '');

const icons = {
  // An iPhone rounds the corners itself.
  icon: { pixels: 1024, svg: drawing.replace(/ rx="\d+"/, '') },
  // Android cuts it to the phone's own form, and shows no more than the middle two thirds for certain.
  foreground: { pixels: 432, svg: withoutGround, view: around(104) },
  // Of this one Android takes the outline only.
  notification: { pixels: 96, svg: withoutGround, view: around(46) },
  splash: { pixels: 512, svg: drawing },
};

for (const [name, { pixels, svg, view = '0 0 64 64' }] of Object.entries(icons)) {
  const sized = svg.replace('viewBox="0 0 64 64"', `viewBox="${view}" width="${pixels}" height="${pixels}"`);
  await sharp(Buffer.from(sized))
    .png({ palette: true })
    .toFile(join(root, `apps/clinic/assets/icons/${name}.png`));
}
