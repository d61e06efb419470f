import { type Picture, pickSquarePicture } from '#/device/images';
import { chooseSquare } from './chooseSquare';

/** Lets the user choose a photo and crop it to a square; null if they cancel. */
export const pickAvatarImage = (): Promise<Picture | null> => pickSquarePicture(chooseSquare);
