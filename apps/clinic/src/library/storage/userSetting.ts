import { type Observable, observable } from '@legendapp/state';
import type { openKeyValueStore } from '#/device/keyValue';
import { effectiveUserId$ } from '../session/state';
import { persistedUser$ } from './persisted';

/** An observable setting that each user of the device has for themselves: that of the signed-in one. */
export const userSetting$ = <T>(name: string, initial: T, openStore?: typeof openKeyValueStore): Observable<T> =>
  observable(() => persistedUser$(effectiveUserId$.get() ?? '', name, initial, openStore)) as unknown as Observable<T>;
