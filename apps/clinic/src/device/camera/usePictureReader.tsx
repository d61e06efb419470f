import { type ComponentProps, type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { settleWithin } from '#/utils/settleWithin';
import type { CodeKind } from './Camera';
import PictureReader from './PictureReader';

/** Web views end without a word when a phone is short of memory. */
const LIMIT_MS = 20_000;

type Request = ComponentProps<typeof PictureReader>;

/** Reads the codes in pictures, given as JPEG in Base64. Its view must be drawn for that; nobody sees it. */
export const usePictureReader = () => {
  const [request, setRequest] = useState<Request>();
  const count = useRef(0);
  const readPicture = (picture: string, kind: CodeKind) => {
    const codes = new Promise<string[]>((resolve, reject) => {
      count.current += 1;
      setRequest({
        id: count.current,
        picture,
        kind,
        onRead: async (codes) => resolve(codes),
        onFail: async (message) => reject(new Error(message)),
      });
    });
    return settleWithin(codes, LIMIT_MS, () => new Error('The web view did not answer'));
  };
  const view: ReactNode = request && (
    <View aria-hidden pointerEvents="none" style={{ position: 'absolute', width: 1, height: 1, opacity: 0 }}>
      <PictureReader {...request} dom={{ useExpoDOMWebView: false }} />
    </View>
  );
  return { readPicture, view };
};
