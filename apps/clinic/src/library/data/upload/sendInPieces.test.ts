/*
 * Runs the piece sender against a server in memory, whose `fates` decide request by request what
 * gets lost. A sender remembers its progress between calls, so the later tests repeat a send with
 * the same one and read from `sizes` how much went out again.
 */
import { gzipSync } from 'node:zlib';
import { UPLOAD_PIECE_HEADER } from '@quorvelane/domain/upload';
import { expect, it } from 'vitest';
import { makePieceSender } from './sendInPieces';

/**
 * Random bytes don't shrink, so this stays near 2,000,000 bytes: eight pieces of 256 KiB and the
 * last eight bytes.
 */
const body = new Uint8Array(gzipSync(Uint8Array.from({ length: 2_000_000 }, () => Math.random() * 256)));

type Fate = 'request lost' | 'answer lost' | 'busy' | undefined;

/** A server behind a proxy, which keeps one upload; `fates` tells what becomes of the first requests. */
const makeServer = (limit: number, fates: Fate[] = []) => {
  const sizes: number[] = [];
  let kept: Uint8Array = new Uint8Array();
  const answerTo = (part: Uint8Array, piece = `whole 0 ${part.length}`) => {
    if (part.length > limit) return new Response('<html>413 Request Entity Too Large</html>', { status: 413 });
    const [start = 0, size] = piece.split(' ').slice(1).map(Number);
    if (start === 0) kept = new Uint8Array();
    // A piece that comes twice is added once, since its start no longer equals the length kept.
    if (start === kept.length) kept = Buffer.concat([kept, part]);
    const isWhole = start + part.length === size && kept.length === size;
    return isWhole ? new Response('taken') : Response.json({ arrived: kept.length }, { status: 202 });
  };
  const send = async (part: Uint8Array, headers: Record<string, string>) => {
    const fate = fates[sizes.push(part.length) - 1];
    // With 'answer lost' and 'busy' the server has already handled the part; only the sender
    // doesn't learn of it.
    const answer = fate !== 'request lost' && answerTo(part, headers[UPLOAD_PIECE_HEADER]);
    if (fate === 'busy') return new Response('', { status: 503 });
    if (!answer || fate) throw new Error('fetch failed');
    return answer;
  };
  return { sizes, has: (bytes: Uint8Array) => Buffer.compare(kept, bytes) === 0, send };
};

// For the stricter proxy, the whole and one piece of 256 KiB are refused, then 31 of 64 KiB and
// the end pass: 34.
it.each([
  ['at once where it passes', makeServer(Number.POSITIVE_INFINITY), 1],
  ['in pieces behind a proxy that takes a megabyte', makeServer(1_000_000), 10],
  ['in smaller ones behind a stricter proxy', makeServer(100_000), 34],
  [
    'over a line that loses much of it',
    makeServer(1_000_000, [undefined, 'request lost', undefined, 'answer lost', undefined, 'answer lost']),
    13,
  ],
])('sends an import %s', async (_, server, requests) => {
  expect(await (await makePieceSender()(body, server.send)).text()).toBe('taken');
  expect(server.has(body)).toBe(true);
  expect(server.sizes).toHaveLength(requests);
});

it('goes on where it was after an outage, and sends little again when only the answer was lost', async () => {
  const lost: Fate[] = ['request lost', 'request lost'];
  // The first call fails when its second piece is lost twice. The next sends the remaining seven,
  // then loses both answers to the end.
  const server = makeServer(1_000_000, [undefined, undefined, ...lost, ...Array(7), 'answer lost', 'answer lost']);
  const send = makePieceSender();
  await expect(send(body, server.send)).rejects.toThrow('fetch failed');
  await expect(send(body.slice(), server.send)).rejects.toThrow('fetch failed');
  await send(body.slice(), server.send);
  expect(server.has(body)).toBe(true);
  expect(server.sizes.slice(-3)).toEqual([8, 8, 8]);
  expect(server.sizes.reduce((sum, size) => sum + size, 0)).toBeLessThan(2.5 * body.length);
});

it('sends hardly anything again while the server has no time for it', async () => {
  // A 503 goes back to the caller without a repeat, so each later 'busy' costs one request of
  // eight bytes.
  const server = makeServer(Number.POSITIVE_INFINITY, ['busy', ...Array(8), 'busy', 'busy']);
  const send = makePieceSender();
  for (let time = 0; time < 3; time++) expect((await send(body.slice(), server.send)).ok).toBe(false);
  expect(await (await send(body.slice(), server.send)).text()).toBe('taken');
  expect(server.sizes.slice(-3)).toEqual([8, 8, 8]);
});

it('never takes one text for another of the same size', async () => {
  const server = makeServer(1_000_000);
  const send = makePieceSender();
  // Both letters take two bytes in UTF-8. If length alone named a text, the second would resume at
  // the first one's end.
  for (const letter of ['أ', 'ب']) {
    const text = new TextEncoder().encode(JSON.stringify({ rows: letter.repeat(1_000_000) }));
    await send(text, server.send);
    expect(server.has(text)).toBe(true);
  }
});
