import { type Picture, pickSquarePicture } from '#/device/images';
import { chooseSquare } from './chooseSquare';

/** Lets the person choose a photo and its square part; null when they didn't. */
export const pickAvatarImage = (): Promise<Picture | null> => pickSquarePicture(chooseSquare);
