import {
  type GrantDeltas,
  pluralizeExtraGrants,
  pluralizeRemovedDefaults,
} from '@quorvelane/domain/permissions/grantDeltas';
import { useLocale } from '#/library/locale/LocaleProvider';
import { GrantDeltaBadge } from './GrantDeltaBadge';

/** How somebody's permissions differ from those of their roles; nothing where they don't. */
export function GrantDeltaBadges({ deltas: { added, removed } }: { deltas: GrantDeltas }) {
  const { locale } = useLocale();
  return (
    <>
      {added.length > 0 && (
        <GrantDeltaBadge
          sign="+"
          summary={pluralizeExtraGrants(added.length, locale)}
          title="صلاحيات إضافية"
          items={added}
          colorClassName="text-success-700"
        />
      )}
      {removed.length > 0 && (
        <GrantDeltaBadge
          sign="−"
          summary={pluralizeRemovedDefaults(removed.length, locale)}
          title="صلاحيات محذوفة"
          items={removed}
          colorClassName="text-warning-700"
        />
      )}
    </>
  );
}
