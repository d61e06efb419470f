import { observable } from '@legendapp/state';

export const isDownloadAppOpen$ = observable(false);

export const openDownloadApp = () => isDownloadAppOpen$.set(true);
export const closeDownloadApp = () => isDownloadAppOpen$.set(false);
