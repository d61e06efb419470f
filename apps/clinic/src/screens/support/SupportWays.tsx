/*
 * Offers up to two ways of contact as buttons, and the e-mail address as text if the build has
 * one. Without any configured way, title and subtitle say whom to ask instead.
 */
import LifeBuoy from 'lucide-react-native/icons/life-buoy';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { openSupport } from '#/components/support/openSupport';
import { supportWays, WHOM_TO_ASK } from '#/components/support/supportWays';
import { Text } from '#/components/Text';
import { SUPPORT_EMAIL } from '#/library/environment/buildSettings';
import { forReader, gendered } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';

/**
 * The same sentence in its masculine and feminine forms, between which `forReader` chooses.
 */
const INVITATION = gendered(
  'اكتب لنا ما تحتاج إليه أو ما لم يعمل كما توقعت.',
  'اكتبي لنا ما تحتاجين إليه أو ما لم يعمل كما توقعتِ.',
);

/** Ways to reach the support outside the application. */
export function SupportWays() {
  const gender = useReaderGender();
  // Takes the first two ways in their configured order and ignores further ones. An empty list
  // leaves both undefined, which switches the texts below.
  const [action, secondaryAction] = supportWays.map(({ label, address }) => ({
    label,
    onPress: () => openSupport(address),
  }));
  return (
    <NonIdealState
      icon={stateIcon(LifeBuoy)}
      title={action ? 'كيف يمكننا مساعدتك؟' : 'من يساعدك؟'}
      subtitle={action ? forReader(INVITATION, gender) : WHOM_TO_ASK}
      action={action}
      secondaryAction={secondaryAction}
      // Some computers have no application for e-mail: people copy the address.
      secondaryNote={SUPPORT_EMAIL ? <Text selectable>{SUPPORT_EMAIL}</Text> : undefined}
    />
  );
}
