export type Picture = { uri: string; mimeType?: string };

export type EncodedPicture = {
  uri: string;
  width: number;
  height: number;
  base64: string;
  /** What was written: not every browser can write WebP. */
  mimeType: 'image/webp' | 'image/jpeg';
};

/**
 * Makes a picture `width` pixels wide and keeps its proportions. `quality` is from 0 to 1. Rejects what is no picture.
 */
export type EncodePicture = (uri: string, width: number, quality: number) => Promise<EncodedPicture>;

/** A part of a picture, in its own pixels from its upper left corner. */
export type Square = { left: number; top: number; side: number };
/** A picture, and what cuts a square out of it. */
export type Uncut = { uri: string; width: number; height: number; cut: (square: Square) => Promise<Picture> };
/** Asks which part is wanted, and cuts it out; null: none after all. */
export type ChooseSquare = (picture: Uncut) => Promise<Picture | null>;

/**
 * Lets the person choose a photo and its square part. Resolves with null when none was chosen, and rejects what the
 * device can't show. Phones have an editor of their own; `chooseSquare` is asked in browsers only.
 */
export type PickSquarePicture = (chooseSquare: ChooseSquare) => Promise<Picture | null>;

/** Call it when a picked or encoded picture has been copied and isn't shown any more: it would stay in the cache. */
export type RemovePicture = (uri: string) => void;

/** Whether the device can draw a picture that it has with all its pixels. */
export type CanDrawWhole = (uri: string) => Promise<boolean>;
