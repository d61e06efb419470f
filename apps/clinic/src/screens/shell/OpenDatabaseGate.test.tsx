/*
 * Renders the gate with a database that failed to open, and checks which advice each engine
 * message leads to. Signing out may be suggested only for a damaged file.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { OpenDatabaseGate } from './OpenDatabaseGate';

/**
 * Hoisted because vi.mock is moved above the imports. The tests change this one object before
 * rendering.
 */
const system = vi.hoisted(() => ({ isOpen: false, isUnsupported: false, failure: undefined as unknown }));
vi.mock('#/library/data/liveQueries', () => ({ useSystem: () => system }));
vi.mock('#/components/signOut/useAskAndSignOut', () => ({ useAskAndSignOut: () => vi.fn() }));

it.each([
  ['database or disk is full', /قبل تحرير مساحة/, false],
  ['unable to open database file', /لم يُمسح منها شيء/, false],
  ['saved by a newer browser', /بعد تحديث المتصفّح/, false],
  ['database disk image is malformed', /تسجيل الخروج ثم الدخول/, true],
  ['file is not a database', /تسجيل الخروج ثم الدخول/, true],
])('where the engine says "%s", advises to sign out only if the data is lost anyway', (message, advice, isLost) => {
  system.failure = new Error(message);
  render(<OpenDatabaseGate>{null}</OpenDatabaseGate>);
  screen.getByText(advice);
  // Checked in both directions, so advice to sign out also fails the test where the data is still
  // intact.
  expect(screen.queryByText(/تسجيل الخروج ثم/) !== null).toBe(isLost);
});
