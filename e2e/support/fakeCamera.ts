import { writeFileSync } from 'node:fs';
import { encode } from 'uqr';

const SIDE = 480;

/** A film of one still picture: the code on white, as a camera sees it. */
const makeFilm = (text: string): Buffer => {
  const { data, size } = encode(text, { border: 4 });
  const scale = Math.floor(SIDE / size);
  const margin = Math.floor((SIDE - size * scale) / 2);
  const light = Buffer.alloc(SIDE * SIDE, 235);
  for (let y = 0; y < size * scale; y++) {
    for (let x = 0; x < size * scale; x++) {
      if (data[Math.floor(y / scale)]?.[Math.floor(x / scale)]) light[(y + margin) * SIDE + x + margin] = 16;
    }
  }
  const colour = Buffer.alloc((SIDE * SIDE) / 2, 128);
  return Buffer.concat([Buffer.from(`YUV4MPEG2 W${SIDE} H${SIDE} F10:1 Ip A1:1 C420jpeg\nFRAME\n`), light, colour]);
};

/** A browser's camera that looks at whatever code is held before it. */
export const makeFakeCamera = (file: string) => {
  const show = (text: string) => writeFileSync(file, makeFilm(text));
  show('nothing yet');
  return {
    show,
    args: ['--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${file}`],
  };
};
