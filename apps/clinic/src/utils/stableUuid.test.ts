import { createHash } from 'node:crypto';
import { expect, it } from 'vitest';
import { stableUuid } from './stableUuid';

// Other devices, and rows that are stored already, count on these very ids.
it('makes the same UUID of a text on every device', async () => {
  expect(await stableUuid('default_wallet_names:clinic:USD')).toBe('628bd1d7-f30b-8474-bdae-7c83e5de9e7e');
  const variants = new Set<string>();
  for (let number = 0; number < 40; number++) {
    const digits = createHash('sha256').update(`رصيد ${number}`).digest('hex');
    const id = await stableUuid(`رصيد ${number}`);
    expect(id.replaceAll('-', '').slice(0, 12)).toBe(digits.slice(0, 12));
    variants.add(id.charAt(19));
  }
  expect([...variants].sort()).toEqual(['8', '9', 'a', 'b']);
});
