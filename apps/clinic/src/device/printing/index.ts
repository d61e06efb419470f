import { File } from 'expo-file-system';
import { Orientation, printAsync, printToFileAsync } from 'expo-print';
import { PAPER } from '#/utils/paper';
import { aboveLayers } from '../systemSheets';
import type { Printing } from './Printing';

export type { Printing } from './Printing';

const toPoints = (mm: number) => Math.round((mm / 25.4) * 72);
const margin = toPoints(PAPER.marginMm);
/** Without it, iPhones print on upright US Letter, up to its edges: they pass over what the document says of its page. */
const page = {
  width: toPoints(PAPER.widthMm),
  height: toPoints(PAPER.heightMm),
  margins: { top: margin, right: margin, bottom: margin, left: margin },
};

export const printing: Printing = {
  print: async (html) => {
    try {
      await aboveLayers(() => printAsync({ html, ...page, orientation: Orientation.landscape }));
    } catch (error) {
      // iOS reports a closed dialog as a failure.
      if (!/did not complete|cancel/i.test(String(error))) throw error;
    }
  },
  toPdf: async (html) => {
    const file = new File((await printToFileAsync({ html, ...page })).uri);
    try {
      return await file.bytes();
    } finally {
      file.delete();
    }
  },
};
