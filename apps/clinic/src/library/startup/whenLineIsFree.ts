import { observable, when } from '@legendapp/state';
import { session$ } from '../session/state';
import { authenticatedAppReady$ } from './authenticatedAppReady';

/** Turns true when a page for signed-out users is first shown. */
export const entryShown$ = observable(false);

/**
 * Resolves when the line has nothing more urgent to bring than what nobody waits for: on a new device these are the
 * first page, and then the clinic's first data.
 */
export const whenLineIsFree = () => when(() => (session$.get() ? authenticatedAppReady$ : entryShown$).get());
