import { persistedDevice$ } from '../storage/persisted';

/** Where whole versions come from: "auto" is where the installed one came from. Only developers choose another. */
export type UpdateSource = 'auto' | 'play' | 'apk';

export const updateSource$ = persistedDevice$<UpdateSource>('updateSource', 'auto');
