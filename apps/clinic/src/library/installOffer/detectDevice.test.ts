import { expect, it } from 'vitest';
import { detectDeviceFamily, detectStandalone } from './detectDevice';

it.each([
  ['Android', 5, '', 'android'],
  ['iOS', 5, 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0)', 'iphone'],
  ['iOS', 5, 'Mozilla/5.0 (Unnamed)', 'ipad'],
  ['iPadOS', 5, '', 'ipad'],
  ['macOS', 5, '', 'ipad'],
  ['macOS', 0, '', 'desktop'],
  ['Windows', 10, '', 'desktop'],
  ['Unknown', 0, '', 'desktop'],
])('takes %s with %i touch points and "%s" for: %s', (os, touchPoints, userAgent, family) => {
  expect(detectDeviceFamily(os, touchPoints, userAgent)).toBe(family);
});

const showing = (mode: string) => ({ matchMedia: (query: string) => ({ matches: query.includes(`: ${mode})`) }) });
const refusing = {
  matchMedia: () => {
    throw new Error('unknown query');
  },
};

it.each([
  ['a tab', showing('browser'), false],
  ['an installed application', showing('standalone'), true],
  ['one that fills the title bar', showing('window-controls-overlay'), true],
  ['the home screen of an iPad', { navigator: { standalone: true } }, true],
  ['a browser that does not know the question', refusing, false],
  ['no browser', {}, false],
])('%s', (_, page, isStandalone) => {
  expect(detectStandalone(page)).toBe(isStandalone);
});
