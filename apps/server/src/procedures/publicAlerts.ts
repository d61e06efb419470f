import { z } from 'zod';
import { open, router } from './base.ts';

export type PublicAlert = {
  id: string;
  level: string;
  /** In the requested language, or else in any that exists. */
  message: string;
  dismissibility: string;
};

/** The operators' notices for people who are not signed in; all others get theirs with their data. */
export const publicAlertsRouter = router({
  list: open.input(z.object({ locale: z.string() })).query(({ ctx, input }): PublicAlert[] => {
    const { rows } = ctx.services;
    return rows
      .find('system_alerts', {})
      .filter(({ audience }) => audience === 'all' || audience === 'unauthenticated')
      .filter(({ expires_at }) => !expires_at || Date.parse(expires_at) > Date.now())
      .sort((one, other) => (other.created_at ?? '').localeCompare(one.created_at ?? ''))
      .flatMap(({ id, level, dismissibility }) => {
        const texts = rows.find('alert_translations', { alert_id: id });
        const { message } = texts.find(({ locale }) => locale === input.locale) ?? texts[0] ?? {};
        return message
          ? [{ id, level: level ?? 'info', message, dismissibility: dismissibility ?? 'dismissable' }]
          : [];
      });
  }),
});
