/*
 * Draws the wallets part of the transactions screen: a header with its controls and, below it, the
 * cards. WalletsSection lets through only members who may see the wallets, and Wallets then holds
 * the state: whether the section is unfolded and the day whose amounts are shown. The calendar
 * button and the line under the header both change that day, which goes down to WalletsCards as
 * text. The cards are drawn only once the first sync is done and the setting on credits is known.
 */
import { useRouter } from 'expo-router';
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical';
import Lock from 'lucide-react-native/icons/lock';
import Wallet from 'lucide-react-native/icons/wallet';
import X from 'lucide-react-native/icons/x';
import { useState } from 'react';
import { View } from 'react-native';
import { type DatePickerQuickPill, PlainDatePicker } from '#/components/dates/pickers';
import { Icon } from '#/components/Icon';
import { IconButton } from '#/components/IconButton';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { ResponsiveTooltip, ResponsiveTooltipText } from '#/components/layers/ResponsiveTooltip';
import { HoverOnlyTooltip } from '#/components/layers/Tooltip';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { Text } from '#/components/Text';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useShortDate } from '#/library/locale/useShortDate';
import { useOrganization } from '#/library/user/organizationContext';
import { useCanSeeWalletsSettings } from '#/records/money/wallets/walletGates';
import { useWalletIncludeCredits } from '#/records/money/walletTotals/useWalletIncludeCredits';
import { useIsMultiMemberOrg } from '#/records/team/useIsMultiMemberOrg';
import { type PlainDate, plainDateToDate, Temporal } from '#/utils/plainDates';
import { useShouldShowWallets } from './useShouldShowWallets';
import { useShouldShowAllWalletsCard, WalletsCards, WalletsCardsSkeleton } from './WalletsCards';

/** Quick choices of the day at whose end the amounts are shown. */
const AS_OF_PILLS: readonly DatePickerQuickPill[] = [
  { label: 'اليوم', value: (today) => today },
  { label: 'أمس', value: (today) => today.subtract({ days: 1 }) },
  { label: 'الأسبوع الماضي', value: (today) => today.subtract({ days: 7 }) },
  { label: 'بداية الشهر', value: (today) => today.with({ day: 1 }) },
  { label: 'بداية الشهر الماضي', value: (today) => today.with({ day: 1 }).subtract({ months: 1 }) },
];

/**
 * Also the label of the button that folds the section.
 */
const TITLE = 'المَحافِظ';
/**
 * Has no final stop, because Title adds either a stop or the clause about the total.
 */
const ABOUT =
  'تعرض المحافظ صافي أموال العيادة لكل عملة (الإيرادات ناقص النفقات على مدى كل الفترات مع احتساب أيّة عمليّات تصحيح يدويّة للمحافظ)';
/**
 * Shown above the cards only when the setting is known to be off.
 */
const CREDITS_EXCLUDED = 'لا يشمل إيداعات الرصيد من المرضى';
const ABOUT_ALL = '؛ بالإضافة إلى محفظة إجمالية موحّدة';

/**
 * Asks the same hook as the cards, so the explanation speaks of a total only where the feature is
 * on. The total card itself also needs more than one wallet.
 */
const Title = () => {
  const hasTotal = useShouldShowAllWalletsCard();
  return (
    <ResponsiveTooltip
      title="عن المحافظ"
      trigger={(props) => (
        <Text role="heading" className="font-semibold text-sm text-typography-700" {...props}>
          {TITLE}
        </Text>
      )}
    >
      <ResponsiveTooltipText>{ABOUT + (hasTotal ? ABOUT_ALL : '.')}</ResponsiveTooltipText>
    </ResponsiveTooltip>
  );
};

/**
 * Explains who can see the wallets. The small lock is drawn here only in `tooltip` mode. `role`
 * and `aria-label` give the trigger a name, since it holds no text, and `props` must be spread on
 * the View for it to open the explanation.
 */
const VisibilityLock = () => (
  <ResponsiveTooltip
    title="من يرى هذا القسم؟"
    iconComponent={Lock}
    isIconRound
    trigger={(props, { mode }) => (
      <View testID="wallet-visibility-lock" role="img" aria-label="خاصّ" {...props}>
        {mode === 'tooltip' && <Icon as={Lock} className="size-3.5 text-typography-500" />}
      </View>
    )}
  >
    <ResponsiveTooltipText>
      يظهر قسم المحافظ للمالكين ولمن مُنِح صلاحيّات الاطّلاع على كامل المعاملات المالية، بما في ذلك تصحيح المحافظ ونفقات
      العيادة والإحصائيّات. لا يراه بقيّة أعضاء الفريق.
    </ResponsiveTooltipText>
  </ResponsiveTooltip>
);

function ManageMenu() {
  // The route is pushed with `withAnchor`, which has expo-router put the anchor screen of the
  // target navigator beneath the wallets page, so that going back leads there.
  const router = useRouter();
  const label = 'إدارة المحافظ';
  return (
    <ResponsiveMenu
      placement="bottom right"
      offset={5}
      trigger={(trigger) => (
        <IconButton icon={EllipsisVertical} label="خيارات" testID="transactions-wallets-overflow-menu" {...trigger} />
      )}
    >
      {({ Item, Icon: ItemIcon, Label }) => (
        <Item key="navigate" textValue={label} onPress={() => router.push('/settings/wallets', { withAnchor: true })}>
          <ItemIcon as={Wallet} />
          <Label>{label}</Label>
        </Item>
      )}
    </ResponsiveMenu>
  );
}

/**
 * Null stands for the amounts of now; the picker reports the same null when its value is cleared.
 */
type AsOfProps = { asOf: PlainDate | null; onChange: (day: PlainDate | null) => void };

/**
 * Days later than today on the device cannot be picked: for tomorrow the comparison gives 1, for
 * today 0, so today stays available. The pills count from the current day; on 31 March the last
 * one gives 1 February. `value` and `isOpen` are taken out of the trigger's props so that they do
 * not reach IconButton, and the View between them carries the props of the hover tooltip.
 */
const AsOfButton = ({ asOf, onChange }: AsOfProps) => (
  <PlainDatePicker
    value={asOf}
    tense="past"
    onChange={onChange}
    isClearable
    quickPills={AS_OF_PILLS}
    isDateUnavailable={(day) => Temporal.PlainDate.compare(day, Temporal.Now.plainDateISO()) > 0}
    renderTrigger={({ value: _, isOpen: __, ...trigger }) => (
      <HoverOnlyTooltip label="انقر لمشاهدة مبالغ المحفظة في تاريخ سابق">
        {(tooltip) => (
          <View {...tooltip}>
            <IconButton
              icon={CalendarDays}
              label="تصفية المحافظ حتى تاريخ"
              testID="wallets-as-of-date-button"
              {...trigger}
            />
          </View>
        )}
      </HoverOnlyTooltip>
    )}
  />
);

/** Says that the amounts are not those of now. */
function AsOfLine({ asOf, onChange }: AsOfProps & { asOf: PlainDate }) {
  // Formats an ISO string, so the plain day is turned into a Date first.
  const shortDate = useShortDate();
  return (
    <View className="flex-row items-center">
      <Text className="shrink text-info-700 text-xs">{`المبالغ حتى نهاية ${shortDate(plainDateToDate(asOf).toISOString())}`}</Text>
      <IconButton icon={X} label="عرض المبالغ الحالية" testID="wallets-as-of-clear" onPress={() => onChange(null)} />
    </View>
  );
}

/** The clinic's wallets with their amounts, for members who may read all the money in them. */
export const WalletsSection = () => useShouldShowWallets() && <Wallets />;

/**
 * Kept apart from WalletsSection so that its hooks and readings run only for members who may see
 * the wallets. If that right is withdrawn, the component unmounts and its state goes with it.
 */
function Wallets() {
  const { organizationId } = useOrganization();
  // Until the first sync is done, a notice takes the place of the cards, while the header stays
  // usable.
  const { isFirstSyncCompleted } = useSystemStatus();
  // Folding unmounts the cards together with any form opened from them. The chosen day is kept,
  // since it lives here and not in WalletsCards.
  const [isOpen, setIsOpen] = useState(true);
  // Passed on as text such as `2026-03-01`, or as undefined when null, which the cards take for
  // now. While a day is set, wallets cannot be corrected.
  const [asOf, setAsOf] = useState<PlainDate | null>(null);
  // Has three states: undefined while unknown, then true or false. The note on credits therefore
  // compares with `false` exactly, since a plain negation would also show it during loading, and
  // the skeleton stands in for the cards until there is a value to calculate with.
  const includeCredits = useWalletIncludeCredits(organizationId);
  // The lock tells who else can see the section, which has a point only where there are other
  // members.
  const hasColleagues = useIsMultiMemberOrg();
  // Governs just the link to the settings page; the actions on single wallets have their own
  // checks in the cards.
  const canManage = useCanSeeWalletsSettings();
  return (
    <View testID="wallets-section" className="px-4 pt-2 pb-3">
      <View className="-me-3 min-h-11 flex-row items-center gap-1">
        <Title />
        {hasColleagues && <VisibilityLock />}
        <View className="flex-1" />
        <AsOfButton asOf={asOf} onChange={setAsOf} />
        {canManage && <ManageMenu />}
        <IconButton
          icon={isOpen ? ChevronUp : ChevronDown}
          label={TITLE}
          aria-expanded={isOpen}
          onPress={() => setIsOpen(!isOpen)}
        />
      </View>
      {/* During the first sync the amounts are incomplete, and nobody may correct a wallet by them. */}
      {isOpen && !isFirstSyncCompleted && <FirstSyncState variant="compact" name="المحافظ" />}
      {isOpen && isFirstSyncCompleted && (
        <>
          {asOf && <AsOfLine asOf={asOf} onChange={setAsOf} />}
          {includeCredits === false && <Text className="pb-2 text-typography-500 text-xs">{CREDITS_EXCLUDED}</Text>}
          {includeCredits === undefined ? (
            <WalletsCardsSkeleton />
          ) : (
            <WalletsCards asOf={asOf?.toString()} includeCredits={includeCredits} />
          )}
        </>
      )}
    </View>
  );
}
