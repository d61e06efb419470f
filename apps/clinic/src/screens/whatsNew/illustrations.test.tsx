/*
 * Checks which picture `imageDemonstration` shows, depending on the wish for reduced motion and on
 * whether there is a still picture.
 */
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { imageDemonstration } from './illustrations';

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

it.each([
  [false, 'still.webp', 'moving.webp'],
  [true, 'still.webp', 'still.webp'],
  [true, undefined, 'moving.webp'],
])('if the user wants reduced motion (%s) and the still picture is %s, shows %s', (wantsStill, still, shown) => {
  // Every media query gets the same answer, so the reduced motion query does too.
  vi.stubGlobal('matchMedia', () => ({ matches: wantsStill }));
  const Picture = imageDemonstration({
    source: { uri: 'moving.webp' },
    stillSource: still ? { uri: still } : undefined,
    alt: 'تكبير التقويم',
  });
  render(<Picture />);
  expect(screen.getByRole('img', { name: 'تكبير التقويم' }).getAttribute('src')).toBe(shown);
});
