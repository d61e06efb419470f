/*
 * Checks the scaling of spaces and texts twice: first the plain functions with given factors, then
 * the observables that derive those factors from the pointer, the session's user and that user's
 * settings. Expected sizes include the base font factor of 0.95.
 */
import { beforeEach, expect, it } from 'vitest';
import { session$ } from '../session/state';
import { makeSession } from '../session/testSession';
import {
  buildFontSizeVars,
  buildSpacingVars,
  densityMode$,
  type FontSizeMode,
  fontSizeMode$,
  fontSizeVars$,
  isMouseDrivenUi$,
  spacingVars$,
} from './scaling';

beforeEach(() => {
  session$.set(makeSession('rana'));
  // Set explicitly, since its first value comes from the device the tests run on.
  isMouseDrivenUi$.set(false);
});

it('scales spaces by density and texts by font size, to two decimals', () => {
  expect(buildSpacingVars(0.82)).toMatchObject({ '--s-4': '13.12px', '--s-0_5': '1.64px', '--s-96': '314.88px' });
  // 10 × 0.8075 is 8.075 on paper; the floating-point product lies just below the half, hence
  // 8.07.
  expect(buildFontSizeVars(0.85 * 0.95)).toMatchObject({ '--fs-2xs': '8.07px' });
  expect(buildFontSizeVars(1.1 * 0.95)).toMatchObject({ '--fs-9xl': '133.76px', '--lh-9xl': '133.76px' });
  // 33 spacing steps, and 14 text sizes with two variables each.
  expect([Object.keys(buildSpacingVars(1)).length, Object.keys(buildFontSizeVars(1)).length]).toEqual([33, 28]);
});

it('draws closer together under a mouse unless the user says otherwise', () => {
  expect(spacingVars$.get()['--s-4']).toBe('16px');
  isMouseDrivenUi$.set(true);
  expect(spacingVars$.get()['--s-4']).toBe('13.12px');
  densityMode$.set('comfortable');
  expect(spacingVars$.get()['--s-4']).toBe('16px');
});

it('keeps the sizes of each user apart', () => {
  fontSizeMode$.set('xl');
  expect(fontSizeVars$.get()['--fs-base']).toBe('18.24px');
  session$.set(makeSession('omar'));
  // The second user has chosen nothing: 16 × 1 × 0.95.
  expect(fontSizeVars$.get()['--fs-base']).toBe('15.2px');
  // An unknown mode counts as 'md', so the line height is 24 × 0.95.
  fontSizeMode$.set('huge' as FontSizeMode);
  expect(fontSizeVars$.get()['--lh-base']).toBe('22.8px');
  session$.set(makeSession('rana'));
  expect(fontSizeVars$.get()['--fs-base']).toBe('18.24px');
});
