/*
 * Counts an account as banned while any `user_bans` row names it.
 */
import type { Rows } from '../store/rows.ts';

export const isBanned = (rows: Rows, userId: string): boolean => rows.find('user_bans', { user_id: userId }).length > 0;
