/*
 * Checks the order of documents with and without groups, on names that are given unsorted.
 */
import { expect, it } from 'vitest';
import type { ExplorerDocument } from '../ExplorerDocument';
import { explorerOrder } from './explorerOrder';

const documents = [
  { id: '1', name: 'رسالة', mime_type: 'application/pdf' },
  { id: '2', name: 'تقويم', mime_type: 'image/png' },
  { id: '3', name: 'بيان', mime_type: 'application/pdf' },
  { id: '4', name: 'أشعة', mime_type: 'image/jpeg' },
] as ExplorerDocument[];

// Grouped by type, the two images come before the two PDFs, and names are sorted within each
// group.
it.each([
  ['none', ['أشعة', 'بيان', 'تقويم', 'رسالة']],
  ['type', ['أشعة', 'تقويم', 'بيان', 'رسالة']],
] as const)('gives documents in the order of the explorer, grouped by: %s', (groupBy, names) => {
  // No locale is given, so the names are sorted by the default, `ar`.
  const ordered = explorerOrder(documents, { sortBy: 'name', groupBy, now: 0 });
  expect(ordered.map(({ name }) => name)).toEqual(names);
});
