/** An hour's tokens of a very large platform; each takes about a kilobyte. */
const MOST = 50_000;
/** Twice as much as usual. Whoever has swollen theirs waits among strangers each time, until its signature is checked. */
const LONGEST = 2000;

/**
 * Tokens that were signed or checked here, until they expire: whoever has one is known at once, while checking a
 * signature waits for a thread.
 */
export const makeKnownTokens = <Claims>() => {
  const known = new Map<string, { claims: Claims; exp: number }>();

  return {
    /** `exp` in seconds since the epoch. */
    add: (token: string, claims: Claims, exp: number): void => {
      if (token.length > LONGEST) return;
      const now = Date.now() / 1000;
      // All live equally long, so the oldest stand first.
      for (const [old, { exp: end }] of known) {
        if (end > now && known.size < MOST) break;
        known.delete(old);
      }
      known.set(token, { claims, exp });
    },
    find: (token: string): Claims | undefined => {
      const found = known.get(token);
      return found && found.exp * 1000 > Date.now() ? found.claims : undefined;
    },
  };
};
