/*
 * Reads all rows of all tables into one JSON string inside the browser, then looks for each text
 * as a substring of it.
 */
import type { JSHandle } from 'playwright-core';
import type { DataSystem } from './dataSystemOf.ts';

/** Returns those of the texts that stand anywhere in the browser's database. */
export const findInDatabase = (system: JSHandle<DataSystem>, texts: readonly string[]): Promise<string[]> =>
  system.evaluate(async ({ powersync }, texts) => {
    const tables = await powersync.getAll<{ name: string }>("select name from sqlite_master where type = 'table'");
    const contents = await Promise.all(tables.map(({ name }) => powersync.getAll(`select * from "${name}"`)));
    // JSON.stringify throws on a bigint, so such values become strings first: 5n is searched as
    // "5".
    const stored = JSON.stringify(contents, (_, value) => (typeof value === 'bigint' ? String(value) : value));
    return texts.filter((text) => stored.includes(text));
  }, texts);
