import { File } from 'expo-file-system';
import { printAsync, printToFileAsync } from 'expo-print';
import { aboveLayers } from '../systemSheets';
import type { Printing } from './Printing';

export type { Printing } from './Printing';

export const printing: Printing = {
  print: async (html) => {
    try {
      await aboveLayers(() => printAsync({ html }));
    } catch (error) {
      // iOS reports a closed dialog as a failure.
      if (!/did not complete|cancel/i.test(String(error))) throw error;
    }
  },
  toPdf: async (html) => {
    const file = new File((await printToFileAsync({ html })).uri);
    try {
      return await file.bytes();
    } finally {
      file.delete();
    }
  },
};
