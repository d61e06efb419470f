/*
 * Keeps one shared flag, closed at first, for whether the iOS instructions are open.
 */
import { observable } from '@legendapp/state';

export const isIosInstallInstructionsOpen$ = observable(false);

export const openIosInstallInstructions = () => isIosInstallInstructionsOpen$.set(true);
export const closeIosInstallInstructions = () => isIosInstallInstructionsOpen$.set(false);
