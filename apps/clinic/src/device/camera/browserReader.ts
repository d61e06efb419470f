/*
 * Points ZXing to the bundled WebAssembly file before anything is read, instead of its default
 * download address.
 */
import { prepareZXingModule } from 'zxing-wasm/reader';
import engine from 'zxing-wasm/reader/zxing_reader.wasm';

prepareZXingModule({ overrides: { locateFile: () => engine } });

export { readCodes, readCodesOfFile } from './readCodes';
