/*
 * Shows buttons, icon buttons, filter pills and floating buttons in their variants. The plain,
 * icon and floating buttons share one handler that raises a counter, and the first sample's title
 * shows the count. The pills are controlled instead: each set reads its value from this
 * component's state and reports changes back to it.
 */
import Archive from 'lucide-react-native/icons/archive';
import Banknote from 'lucide-react-native/icons/banknote';
import Ellipsis from 'lucide-react-native/icons/ellipsis';
import HandCoins from 'lucide-react-native/icons/hand-coins';
import Phone from 'lucide-react-native/icons/phone';
import Plus from 'lucide-react-native/icons/plus';
import Save from 'lucide-react-native/icons/save';
import Search from 'lucide-react-native/icons/search';
import Stethoscope from 'lucide-react-native/icons/stethoscope';
import Trash from 'lucide-react-native/icons/trash-2';
import { useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { Fab } from '#/components/floating/Fab';
import { IconButton } from '#/components/IconButton';
import { HoverOnlyTooltip } from '#/components/layers/Tooltip';
import { NotificationDot } from '#/components/NotificationDot';
import type { PillValue } from '#/components/pills/pillValues';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';
import { QuickActionPills, SingleQuickActionPills } from '#/components/pills/QuickActionPills';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { useLocale } from '#/library/locale/LocaleProvider';
import { Sample } from './Sample';

/**
 * Used by both groups of pills. Null is a value of its own here, for "no doctor", and differs from
 * having chosen nothing. 'all' is the default entry, set apart from the named doctors by a
 * divider.
 */
const doctors = [
  { value: 'all', label: 'كل الأطباء', isDefault: true, isFollowedByDivider: true },
  { value: 'lina', label: 'د. لينا الأحمد' },
  { value: 'omar', label: 'د. عمر حدّاد' },
  { value: null, label: 'بلا طبيب' },
];

/**
 * The loading and disabled buttons get the same handler as the others, so the count in the title
 * tells whether a press on them went through.
 */
export function ButtonsSection() {
  const [presses, setPresses] = useState(0);
  // Holds the values of the single pills and of both doctor groups in one array, so a value must
  // be unique across them. The two groups share their doctors on purpose of the same list, and a
  // doctor chosen in one is therefore selected in the other as well. It starts with 'balance', so
  // one pill is already on.
  const [filters, setFilters] = useState<PillValue[]>(['balance']);
  // Undefined stands for no selection, which the week and day toggle below doesn't allow: its type
  // has just those two values.
  const [sort, setSort] = useState<PillValue | undefined>('name');
  const [view, setView] = useState<'week' | 'day'>('week');
  // Returns a function rather than colours, so it can be called for a pill's colour later, outside
  // the rules that bind hooks.
  const getColors = useGetAccessibleColors();
  const { numberFormatter } = useLocale();
  // Adds to the latest count instead of the one from this render, so two presses handled before a
  // rerender count as two.
  const press = () => setPresses((count) => count + 1);
  // The tooltip's props are spread last on the search button, so they win over props of the same
  // name set before them. The two dots differ only in `count`: one is given no number and the
  // other 12. Among the pills, the divider has a key instead of a value, as it can't be selected.
  return (
    <>
      <Sample title={`عدد الضغطات: ${numberFormatter.format(presses)}`}>
        <Button onPress={press}>
          <ButtonText>حفظ</ButtonText>
        </Button>
        <Button isLoading onPress={press}>
          <ButtonIcon as={Save} />
          <ButtonText>حفظ</ButtonText>
        </Button>
        <Button isDisabled onPress={press}>
          <ButtonText>حفظ</ButtonText>
        </Button>
        <Button action="negative" onPress={press}>
          <ButtonIcon as={Trash} />
          <ButtonText>حذف المعالجة</ButtonText>
        </Button>
        <Button action="positive" onPress={press}>
          <ButtonText>إتمام</ButtonText>
        </Button>
      </Sample>
      <Sample title="إطار ورابط">
        <Button variant="outline" onPress={press}>
          <ButtonIcon as={Phone} />
          <ButtonText>اتصال</ButtonText>
        </Button>
        <Button variant="outline" action="negative" onPress={press}>
          <ButtonIcon as={Archive} />
          <ButtonText>أرشفة</ButtonText>
        </Button>
        <Button variant="link" onPress={press}>
          <ButtonText>إزالة التصفية</ButtonText>
        </Button>
        <Button variant="link" action="secondary" onPress={press}>
          <ButtonText>لاحقًا</ButtonText>
        </Button>
      </Sample>
      <Sample title="الأحجام">
        <Button size="xs" variant="outline" onPress={press}>
          <ButtonText>أصغر</ButtonText>
        </Button>
        <Button size="sm" variant="outline" onPress={press}>
          <ButtonText>صغير</ButtonText>
        </Button>
        <Button size="lg" variant="outline" onPress={press}>
          <ButtonText>كبير</ButtonText>
        </Button>
        <HoverOnlyTooltip label="بحث">
          {(tooltip) => <IconButton icon={Search} label="بحث" onPress={press} {...tooltip} />}
        </HoverOnlyTooltip>
        <NotificationDot show>
          <IconButton look="outline" icon={Ellipsis} label="خيارات" onPress={press} />
        </NotificationDot>
        <NotificationDot show count={12}>
          <IconButton look="outline" icon={Ellipsis} label="خيارات" onPress={press} />
        </NotificationDot>
        <IconButton look="row" icon={Ellipsis} label="خيارات" onPress={press} />
      </Sample>
      <Sample title="تصفية بأكثر من قيمة">
        <QuickActionPills
          testID="filters"
          selectedValues={filters}
          onSelectionChange={setFilters}
          getAccessibleColors={(color) => {
            // The pills want a colour for their icon too, so the text colour serves for both. Of
            // the pills here, 'vip' is the one with a colour of its own.
            const { text, border, background } = getColors(color);
            return { icon: text, text, border, background };
          }}
          pills={[
            { value: 'balance', label: 'لديهم رصيد', icon: HandCoins },
            { value: 'archived', label: 'المؤرشفون', icon: Archive },
            { kind: 'divider', key: 'labels' },
            { value: 'vip', label: 'VIP', hexColor: '#7c3aed' },
            { value: 'off', label: 'معطّل', disabled: true },
            { kind: 'group', label: 'الأطباء', icon: Stethoscope, items: doctors, hasClearItem: true },
            { kind: 'group', label: 'يفتح بالمرور', items: doctors, openOnHover: true },
          ]}
        />
      </Sample>
      <Sample title="تصفية بقيمة واحدة">
        <SingleQuickActionPills
          selectedValue={sort}
          onSelectionChange={setSort}
          pills={[
            { value: 'name', label: 'الاسم' },
            { value: 'date', label: 'التاريخ' },
          ]}
        />
        <QuickActionPillSegmentedToggle
          label="العرض"
          value={view}
          onChange={setView}
          options={[
            { value: 'week', label: 'أسبوع' },
            { value: 'day', label: 'يوم' },
          ]}
        />
      </Sample>
      <Sample title="الأزرار العائمة">
        <View className="flex-row items-center gap-2">
          <Fab icon={Plus} label="إضافة معالجة" onPress={press} />
          <Fab variant="secondary" size="sm" hasWords icon={Banknote} label="قبض دفعة" onPress={press} />
          <Fab variant="secondary" size="sm" icon={Banknote} label="قبض دفعة" onPress={press} />
        </View>
      </Sample>
    </>
  );
}
