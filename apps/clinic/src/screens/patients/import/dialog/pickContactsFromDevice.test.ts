/*
 * Runs the picker against a mocked device module, covering a pick, an empty pick and a refusal.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { CONTACTS_REFUSED, pickContactsFromDevice } from './pickContactsFromDevice';

/**
 * Hoisted, because vi.mock is moved above the imports and its factory needs this object.
 */
const device = vi.hoisted(() => ({ askForPermission: vi.fn(), pick: vi.fn() }));
vi.mock('#/device/contacts', () => ({ deviceContacts: device }));

beforeEach(() => {
  // By default the permission is given and nobody is picked; each test overrides only what it is
  // about.
  device.askForPermission.mockReset().mockResolvedValue(true);
  device.pick.mockReset().mockResolvedValue([]);
});

it('reads what the user picks, without what is empty', async () => {
  device.pick.mockResolvedValue([
    {
      givenName: 'سامر',
      familyName: null,
      phones: ['0933 111 222', '', null],
      emails: [],
      addresses: [{ street: 'الحمرا', city: 'دمشق', region: '', postcode: null, country: 'سوريا' }, { city: ' ' }],
      note: 'سكري',
    },
  ]);
  // Empty and null phones are gone, and the address that held just a blank leaves no entry.
  const data = {
    firstName: 'سامر',
    lastName: undefined,
    tel: ['0933 111 222'],
    email: [],
    adr: ['الحمرا\nدمشق\nسوريا'],
    note: 'سكري',
  };
  expect(await pickContactsFromDevice()).toEqual([{ id: expect.any(String), data }]);
});

it('gives none when the user picks none', async () => {
  expect(await pickContactsFromDevice()).toEqual([]);
});

it('throws when the user refuses the permission', async () => {
  device.askForPermission.mockResolvedValue(false);
  await expect(pickContactsFromDevice()).rejects.toThrow(CONTACTS_REFUSED);
  // The refusal must come before the picker opens.
  expect(device.pick).not.toHaveBeenCalled();
});
