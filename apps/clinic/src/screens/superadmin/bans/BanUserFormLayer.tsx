/*
 * Fills `BanDecisionLayer` with what is particular to banning an account. The chosen reason and
 * the trimmed note come back through `send` after the second factor, and go to the server with the
 * account's id.
 */
import { useBanUser } from '../users/userData';
import { BanDecisionLayer, type LayerState } from './BanDecisionLayer';

type Props = LayerState & { userId: string; userLabel: string };

/** Bans an account, and with it the clinics of its owner. */
export function BanUserFormLayer({ userId, userLabel, ...layer }: Props) {
  // A rejection must reach the layer's `catch`, which keeps it open with a message, so the promise
  // is passed on.
  const { mutateAsync } = useBanUser();
  return (
    <BanDecisionLayer
      {...layer}
      title={`حظر ${userLabel}`}
      consequences="سيفقد المستخدم الوصول إلى التطبيق فورًا، وستُنهى جلساته على كل الأجهزة. كما ستُحظر كل العيادات التي يملكها أو أنشأها، وسيفقد أعضاؤها الوصول إليها."
      consequencesTestID="ban-user-consequences"
      reasonPrefix="ban-reason"
      note={{ label: 'ملاحظة داخلية', helperText: 'لن يراها المستخدم.', testID: 'ban-user-note' }}
      submitLabel="حظر الحساب"
      permission={{ on: 'users', action: 'ban' }}
      stepUpReason="لحظر حساب مستخدم"
      failure="تعذّر حظر الحساب"
      send={(decision) => mutateAsync({ userId, ...decision })}
    />
  );
}
