import { useValue } from '@legendapp/state/react';
import { useEffect, useReducer } from 'react';
import { serverLead$, serverNow } from '#/library/api/serverClock';
import { type CodeExpiry, computeCodeExpiry } from './computeCodeExpiry';

const USUAL_TICK_MS = 60_000;

/** How long a code is still valid by the server's clock. Updates every `tickMs`, and when the code expires. */
export const useCodeExpiry = (
  expiresAt: Date | string | null | undefined,
  { tickMs = USUAL_TICK_MS }: { tickMs?: number } = {},
): CodeExpiry => {
  const [ticks, tick] = useReducer((count: number) => count + 1, 0);
  const lead = useValue(serverLead$);
  const endsAt = new Date(expiresAt ?? '').getTime();
  // biome-ignore lint/correctness/useExhaustiveDependencies: ticks and a corrected clock start the next timer
  useEffect(() => {
    const left = endsAt - serverNow();
    if (!(left > 0)) return;
    const timer = setTimeout(tick, Math.min(tickMs, Math.ceil(left)));
    return () => clearTimeout(timer);
  }, [endsAt, tickMs, ticks, lead]);
  return computeCodeExpiry(expiresAt, serverNow());
};
