'use dom';

import type { DOMProps } from 'expo/dom';
import { useEffect, useEffectEvent } from 'react';
import { prepareZXingModule } from 'zxing-wasm/reader';
import engine from 'zxing-wasm/reader/zxing_reader.wasm?text';
import type { CodeKind } from './Camera';
import { readCodesOfFile } from './readCodes';

const fromBase64 = (text: string) => Uint8Array.from(atob(text), (character) => character.charCodeAt(0));

prepareZXingModule({ overrides: { wasmBinary: fromBase64(engine).buffer } });

type Props = {
  /** Changes with each picture. */
  id: number;
  /** A JPEG in Base64. */
  picture: string;
  kind: CodeKind;
  onRead: (codes: string[]) => Promise<void>;
  onFail: (message: string) => Promise<void>;
  dom?: DOMProps;
};

/** Reads the codes of a picture in a web view. The phones' own readers know fewer kinds, and take bytes for text. */
export default function PictureReader({ id, picture, kind, onRead, onFail }: Props) {
  const read = useEffectEvent(async () => {
    const file = new Blob([fromBase64(picture)], { type: 'image/jpeg' });
    await readCodesOfFile(file, kind).then(onRead, (error) => onFail(String(error)));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each picture has an id of its own
  useEffect(() => void read(), [id]);
  return null;
}
