import { isIP } from 'node:net';

/**
 * Whether a Host header names this machine. Against DNS rebinding: a page elsewhere can let its own name point to
 * 127.0.0.1, and would then count as this server's own page. It can't do that with a number or with "localhost".
 */
export const isLocalHost = (host: string | undefined): boolean => {
  const name = host?.replace(/:\d+$/, '').toLowerCase();
  return name === 'localhost' || name === '[::1]' || isIP(name ?? '') === 4;
};
