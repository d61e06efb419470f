/*
 * Checks that a device name outside ASCII survives being escaped for a header and parsed again.
 */
import { expect, it, vi } from 'vitest';
import { appClientHeaders } from './appClientHeaders';

const device = vi.hoisted(() => ({ kind: 'phone', model: 'هاتف لينا 📱' }));
vi.mock('#/device/identity', () => ({ identity: { device } }));

it('writes a device’s name in any script as an ASCII header', () => {
  const header = appClientHeaders()['x-quorvelane-device'] ?? '';
  // The emoji is escaped as two UTF-16 units.
  expect(header).toMatch(/^[\x20-\x7e]+$/);
  expect(JSON.parse(header)).toEqual(device);
});
