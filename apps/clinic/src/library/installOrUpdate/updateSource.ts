import { persistedDevice$ } from '../storage/persisted';

/** The source of native updates: "auto" is the one from which the application came. Only developers change it. */
export type UpdateSource = 'auto' | 'play' | 'apk';

export const updateSource$ = persistedDevice$<UpdateSource>('updateSource', 'auto');
