import { WarningCaption } from '#/components/summary/WarningCaption';
import { Text } from '#/components/Text';
import type { ConvertedTotal } from './computeAllWalletsTotal';

const CAPTION = 'محوّل إلى العملة المختارة';

const WALLET_MESSAGES = {
  missing: 'تعذّر تحويل بعض المحافظ لعدم توفّر سعر الصرف، وقد يكون الإجماليّ غير دقيق',
  stale: 'استُخدمت أسعار صرف قد تكون قديمة في التحويل، وقد يكون الإجماليّ غير دقيق',
};

type Props = Pick<ConvertedTotal, 'missingConversions' | 'staleConversions'> & {
  /** The warnings; by default, those for totals of wallets. */
  messages?: { missing: string; stale: string };
  testID?: string;
};

/** The caption below a converted total. It warns if a rate is missing or outdated. */
export function ConvertedCaption({
  missingConversions,
  staleConversions,
  messages = WALLET_MESSAGES,
  testID = 'all-wallets-warning',
}: Props) {
  if (missingConversions === 0 && staleConversions === 0) {
    return <Text className="text-typography-500 text-xs">{CAPTION}</Text>;
  }
  const isIncomplete = missingConversions > 0;
  return (
    <WarningCaption title={isIncomplete ? 'تحويل غير مكتمل' : 'أسعار صرف قديمة'} caption={CAPTION} testID={testID}>
      {isIncomplete ? messages.missing : messages.stale}
    </WarningCaption>
  );
}
