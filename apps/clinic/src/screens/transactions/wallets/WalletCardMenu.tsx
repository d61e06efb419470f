/*
 * Draws the menu of one wallet card. Correcting, renaming and transferring are decided by the
 * parent, which passes a handler for each action it offers; whether deposits of credit are counted
 * is a setting of the whole clinic, so the menu checks that permission and saves the change
 * itself. That change goes through a confirmation first, and a failure is reported to the member.
 * With nothing to offer, the menu is not drawn at all.
 */
import ArrowLeftRight from 'lucide-react-native/icons/arrow-left-right';
import Ellipsis from 'lucide-react-native/icons/ellipsis';
import Pencil from 'lucide-react-native/icons/pencil';
import Scale from 'lucide-react-native/icons/scale';
import { View } from 'react-native';
import { useConfirmAction } from '#/components/alert/useConfirm';
import { IconButton } from '#/components/IconButton';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { tellFailure } from '#/components/tellFailure';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { useUpdateWalletIncludeCredits } from '#/records/money/walletTotals/useWalletIncludeCredits';

/**
 * Serves both as the checkable entry's label and, in the confirmation, as the title; a negating
 * word is put before it when counting is to be turned off.
 */
const CREDITS = 'احتساب إيداعات الرصيد من المرضى';
/**
 * Keyed by the state after the change, not the present one: while credits are counted, the
 * question shows `off`.
 */
const CHANGES = {
  off: 'وفي حال أودع المرضى رصيدًا مقُدّمًا، فلن تظهر هذه المبالغ في المحفظة إلّا عندما يُستخدم الرصيد كدفعة لمعالجة.',
  on: 'وفي حال أودع المرضى رصيدًا مُقدّمًا، فإن هذه المبالغ المُودعة ستظهر في المحفظة حتّى قبل استخدامها كدفعات لمعالجة.',
};

type Props = {
  testKey: string;
  includeCredits: boolean;
  /** Each entry is left out where its action is absent. */
  onBalance?: () => void;
  /**
   * Like the other handlers, it both runs the action and makes its entry appear, so the parent
   * must pass undefined, not an empty function, to hide it.
   */
  onRename?: () => void;
  onTransfer?: () => void;
};

/** What can be done with a wallet. */
export function WalletCardMenu({ testKey, includeCredits, onBalance, onRename, onTransfer }: Props) {
  const { organizationId } = useOrganization();
  const { ok: canChangeCredits } = useCan({ on: 'organization_settings', action: 'edit' });
  const { mutateAsync: setIncludeCredits } = useUpdateWalletIncludeCredits(organizationId);
  const confirm = useConfirmAction();
  // Without this a member with no rights would get a button that opens an empty menu. It stands
  // after the hooks because React needs them to run in the same order on each render.
  if (!canChangeCredits && !onBalance && !onRename && !onTransfer) return null;

  // Only asks: nothing is written until the member presses the confirming button.
  const askToChangeCredits = () =>
    confirm({
      title: includeCredits ? `عدم ${CREDITS}` : CREDITS,
      message: `بعد هذا التغيير، ${includeCredits ? CHANGES.off : CHANGES.on} يطبَّق هذا على جميع أعضاء العيادة. عمليات التصحيح السابقة سُجّلت على الطريقة الأخرى، لذا قد تحتاج المحفظة إلى تصحيح جديد.`,
      actionLabel: 'تغيير',
      // Writes the opposite of the value that the question was worded for, so text and effect
      // agree. The promise goes to `tellFailure` with the message for the member, and `void` marks
      // that nothing here waits for it.
      onActionPress: () =>
        void tellFailure('Wallets', setIncludeCredits(!includeCredits), 'تعذّر تغيير ما تحتسبه المحافظ'),
    });
  return (
    <ResponsiveMenu
      placement="bottom right"
      offset={5}
      trigger={(trigger) => (
        <IconButton
          icon={Ellipsis}
          look="row"
          className="border-0"
          label="خيارات المحفظة"
          testID={`wallet-card-menu-${testKey}`}
          {...trigger}
        />
      )}
    >
      {({ Item, Icon, Label }) => (
        <>
          {onBalance && (
            <Item key="balance" textValue="تصحيح" onPress={onBalance}>
              <Icon as={Scale} />
              <Label>تصحيح</Label>
            </Item>
          )}
          {onRename && (
            <Item key="rename" textValue="إعادة تسمية" onPress={onRename}>
              <View className="rtl:-scale-x-100">
                <Icon as={Pencil} />
              </View>
              <Label>إعادة تسمية</Label>
            </Item>
          )}
          {canChangeCredits && (
            <Item key="include-credits" textValue={CREDITS} isChecked={includeCredits} onPress={askToChangeCredits}>
              <Label>{CREDITS}</Label>
            </Item>
          )}
          {onTransfer && (
            <Item key="transfer" textValue="تحويل من هذه المحفظة" onPress={onTransfer}>
              <Icon as={ArrowLeftRight} />
              <Label>تحويل من هذه المحفظة</Label>
            </Item>
          )}
        </>
      )}
    </ResponsiveMenu>
  );
}
