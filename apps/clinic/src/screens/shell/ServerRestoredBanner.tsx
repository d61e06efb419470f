import { useValue } from '@legendapp/state/react';
import { AlertStrip } from '#/components/AlertStrip';
import { isServerRestored$, serverCopiedAt$ } from '#/library/data/restore/restoreServer';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useCan } from '#/library/permissions/useCan';

/**
 * Shown after the server was restored from an older backup. Each device has a part of what it lost, so the message asks
 * to open the application on all of them. What was deleted on a device that never comes back stays undeleted. No device
 * knows of new passwords and ended sessions, nor all that has changed in the team, so those who can put it right are
 * told.
 */
export default function ServerRestoredBanner() {
  const { longDateTimeFormatter } = useLocale();
  const copiedAt = useValue(serverCopiedAt$);
  const { ok: managesTeam } = useCan({ on: 'team_members', action: 'delete' });
  const copy = copiedAt ? `نسخة ${longDateTimeFormatter.format(new Date(copiedAt))}` : 'نسخة أقدم';
  const team = managesTeam ? ' ومن انضمّ إلى الفريق بعدها تلزم دعوته من جديد، ومن أُزيل منه قد يعود إليه.' : '';
  return (
    <AlertStrip
      level="warn"
      message={`أُعيد الخادم إلى ${copy}، وأعاد إليه هذا الجهاز ما كان محفوظًا عليه. يلزم فتح التطبيق على بقية أجهزة العيادة ليعود ما حُفظ منها. قد يظهر من جديد ما حُذف بعد تلك النسخة، ومنه الدفعات، فتلزم مراجعته. ومن غيّر بعدها كلمة مروره أو أخرج جهازًا من حسابه فليُعد ذلك.${team}`}
      testID="server-restored"
      dismissTestID="server-restored-dismiss"
      onDismiss={() => isServerRestored$.set(false)}
    />
  );
}
