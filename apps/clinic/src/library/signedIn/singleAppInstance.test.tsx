/*
 * Checks that the provider keeps hooks in order, duplicates included, and that its functions stay
 * the same when the flag changes.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { type InstanceHook, SingleAppInstanceProvider, useSingleAppInstanceContext } from './singleAppInstance';

const hook = (): InstanceHook => ({
  onAfterCurrentInstanceTakeover: async () => {},
  onBeforeCurrentInstanceShutdown: async () => {},
});

it('keeps the hooks in their order, until each is removed', () => {
  const { result } = renderHook(useSingleAppInstanceContext, { wrapper: SingleAppInstanceProvider });
  const { registerHook, getHooks, markNonReusable } = result.current;
  const [first, second] = [hook(), hook()];
  const remove = registerHook(first);
  registerHook(second);
  // Each registration has its own key, so the same hook can stand in the list twice.
  registerHook(first);
  expect(getHooks()).toEqual([first, second, first]);
  remove();
  // Removing again does nothing, and leaves the other registration of the same hook alone.
  remove();
  expect(getHooks()).toEqual([second, first]);

  act(markNonReusable);
  expect(result.current).toEqual({ registerHook, getHooks, markNonReusable, isReusable: false });
});
