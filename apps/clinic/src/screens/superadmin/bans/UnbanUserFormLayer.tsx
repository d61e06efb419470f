/*
 * Configures `BanDecisionLayer` for lifting an account's ban, under the same `ban` permission that
 * banning asks for. The form's reason is left at its default and out of the request: only the
 * account's id and the note are sent.
 */
import { useUnbanUser } from '../users/userData';
import { BanDecisionLayer, type LayerState } from './BanDecisionLayer';

type Props = LayerState & { userId: string; userLabel: string };

/** Lifts the ban of an account, and of the clinics that were banned because of it. */
export function UnbanUserFormLayer({ userId, userLabel, ...layer }: Props) {
  // Awaited by the layer through `send`, so that it closes only after the server has accepted.
  const { mutateAsync } = useUnbanUser();
  return (
    <BanDecisionLayer
      {...layer}
      title={`إلغاء حظر ${userLabel}`}
      consequences="سيستعيد المستخدم الوصول فورًا، وسيُرفَع الحظر عن العيادات التي حُظرت تبعًا لحظره فقط. أي عيادة حُظرت بقرار مستقل ستبقى محظورة."
      note={{
        label: 'سبب إلغاء الحظر',
        placeholder: 'مثال: تبيّن أن البلاغ غير صحيح',
        testID: 'unban-user-note',
      }}
      submitLabel="إلغاء الحظر"
      permission={{ on: 'users', action: 'ban' }}
      stepUpReason="لإلغاء حظر حساب مستخدم"
      failure="تعذّر إلغاء الحظر"
      send={({ note }) => mutateAsync({ userId, note })}
    />
  );
}
