/*
 * Prints which user ids an observer sees, and which object it holds for them, when the same user
 * signs in twice and the session then ends.
 */
import { observable, observe, ObservableHint } from '@legendapp/state';
import { expect, it } from 'vitest';
import { env$ } from '../environment/environment';
import { effectiveUserId$, session$, userId$ } from './state';
import { supabase$ } from './supabase';
import { makeSession } from './testSession';
import { handleAuthEvent } from './handleAuthEvent';

it('x', async () => {
  const seen: unknown[] = [];
  const s$ = observable<any>(null);
  observe(() => {
    const id = effectiveUserId$.get();
    const { name } = env$.get();
    supabase$.get();
    seen.push(id);
    // `peek` keeps the observer from following `s$`, which it sets itself two steps later.
    void s$.peek()?.close();
    s$.set(id === null ? null : ObservableHint.opaque({ id, close() {} }));
  });
  session$.set(null);
  handleAuthEvent('SIGNED_IN', makeSession('rana'));
  handleAuthEvent('SIGNED_IN', makeSession('rana'));
  console.log(seen, s$.peek(), effectiveUserId$.peek());
  session$.set(null);
  console.log(seen, s$.peek(), effectiveUserId$.peek());
});
