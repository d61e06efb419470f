import { z } from 'zod';
import { widgetTokensOf } from '../helpdesk/widgetTokens.ts';
import { rightsOf } from '../rights/rightsOf.ts';
import { ApiError } from './ApiError.ts';
import { router, signedIn } from './base.ts';

/** What a device needs to talk to the helpdesk. */
export type SupportSessionAnswer = { userId: string; baseUrl: string; inboxId: string; sessionToken: string };

const INBOX_ID = 'quorvelane';

export const supportRouter = router({
  session: signedIn
    .input(z.object({ organizationId: z.uuid().optional() }).optional())
    .query(({ ctx, input }): SupportSessionAnswer => {
      const { services, session, origin } = ctx;
      // Nobody would read the questions there, and no page of today asks: the chat is switched off.
      if (services.publicly) throw new ApiError('PRECONDITION_FAILED');
      const organizationId = input?.organizationId ?? null;
      if (organizationId && !rightsOf(services.rows, session.userId, organizationId)) throw new ApiError('FORBIDDEN');
      const { userId, sessionId } = session;
      const sessionToken = widgetTokensOf(services.store).issue({ userId, sessionId, organizationId });
      return { userId, baseUrl: origin, inboxId: INBOX_ID, sessionToken };
    }),
});
