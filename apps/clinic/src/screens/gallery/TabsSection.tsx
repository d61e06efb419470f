/*
 * Builds a record page inside a fixed frame, with a header, details that collapse and three
 * swipeable tabs of rows. One collapse object links the header to the tab content, so scrolling in
 * a tab can affect the actions in the header. Each tab draws the same Rows component with a
 * different list, and pressing a row shows its service name in a toast.
 */
import Pencil from 'lucide-react-native/icons/pencil';
import Phone from 'lucide-react-native/icons/phone';
import { useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { DetailItem } from '#/components/DetailItem';
import { FabProvider } from '#/components/floating/FabProvider';
import { Header } from '#/components/Header';
import { IconButton } from '#/components/IconButton';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { PageList } from '#/components/lists/PageList';
import type { PillValue } from '#/components/pills/pillValues';
import { QuickActionPills } from '#/components/pills/QuickActionPills';
import { CollapsedActions } from '#/components/tabs/CollapsedActions';
import { useCollapsingHeader } from '#/components/tabs/headerCollapse';
import { SwipeableTabContent, type TabDescriptor } from '#/components/tabs/SwipeableTabContent';
import { TabSwipeLockArea } from '#/components/tabs/TabSwipeLockArea';
import { showToast } from '#/components/toast';
import { useLocale } from '#/library/locale/LocaleProvider';

const phone = '٠٩٣٣ ٤٥٦ ٧٨٩';
/**
 * Rows pick from these by position, so a list longer than five repeats them.
 */
const services = ['تاج زيركون', 'معالجة لبّية', 'حشوة تجميلية', 'تبييض الأسنان', 'قلع ضرس العقل'];
/**
 * Each text is both the value and the label of a pill, so two equal entries would select together.
 */
const statuses = ['جارية', 'قادمة', 'منتهية', 'غير مدفوعة', 'مدفوعة', 'هذا الشهر', 'هذا العام'];

/**
 * Ids count from zero and the visible numbers from one: a count of 6 gives ids ending in -0 to -5
 * and numbers 1 to 6. The name is part of the id, which keeps rows of different lists apart.
 */
const rowsOf = (name: string, count: number) =>
  Array.from({ length: count }, (_, index) => ({ id: `${name}-${index}`, name, number: index + 1 }));
/**
 * At the estimated 56 per row this comes to about 11,200, far taller than the 640 frame, so the
 * list has plenty to scroll.
 */
const treatments = rowsOf('معالجة', 200);
/**
 * The opposite case: two rows take about 112 and do not fill the frame.
 */
const notes = rowsOf('ملاحظة', 2);
const labWork = rowsOf('عمل', 6);

/**
 * `placeKey` is built from the name of the first row, so each list gets its own key; an empty list
 * would give 'gallery:undefined'. The service is chosen with a remainder, so index 5 wraps round
 * to the first one. That index is always in range, and the empty string in the toast only covers
 * the type.
 */
function Rows({ rows }: { rows: typeof treatments }) {
  const { numberFormatter } = useLocale();
  // Belongs to one mounted Rows, so each tab has its own selection. It only marks the pills and
  // does not filter the rows.
  const [chosen, setChosen] = useState<readonly PillValue[]>([]);
  return (
    <PageList
      rows={rows}
      keyOf={({ id }) => id}
      placeKey={`gallery:${rows[0]?.name}`}
      estimatedItemSize={56}
      toolbar={
        <TabSwipeLockArea>
          <QuickActionPills
            mode="scroll"
            testID="tab-pills"
            className="gap-2 px-4 py-2"
            pills={statuses.map((value) => ({ value, label: value }))}
            selectedValues={chosen}
            onSelectionChange={setChosen}
          />
        </TabSwipeLockArea>
      }
      renderItem={({ item, index }) => (
        <ListDetailItem
          variant={index % 2 === 0 ? 'even' : 'odd'}
          main={services[index % services.length]}
          sub={`${item.name} ${numberFormatter.format(item.number)}`}
          onPress={() => showToast({ id: 'tab-row', text: services[index % services.length] ?? '' })}
        />
      )}
    />
  );
}

/**
 * Declared outside the component so that each `Component` stays the same function. Created during
 * render, they would be new types for React each time, and the tabs would remount and lose their
 * chosen pills.
 */
const tabs: readonly TabDescriptor[] = [
  { key: 'treatments', label: 'المعالجات', Component: () => <Rows rows={treatments} /> },
  { key: 'notes', label: 'ملاحظات', Component: () => <Rows rows={notes} /> },
  { key: 'lab-work', label: 'الأعمال المخبرية', Component: () => <Rows rows={labWork} /> },
];

/** The page of a record: its details scroll away, its tabs stay. */
export function TabsSection() {
  // The same object must go to both CollapsedActions and SwipeableTabContent. With a separate call
  // for each, the header would not follow the scrolling of the tabs.
  const collapse = useCollapsingHeader();
  return (
    <FabProvider>
      <View testID="tabbed-page" className="h-[640px] w-full max-w-xl overflow-hidden border border-outline-200">
        <Header
          title="عبد الرحمن الخطيب"
          headerRight={() => (
            <CollapsedActions {...collapse}>
              <IconButton icon={Phone} label="اتصال" />
              <IconButton icon={Pencil} label="تعديل" />
            </CollapsedActions>
          )}
        />
        <SwipeableTabContent
          tabs={tabs}
          entityId="1"
          testIdPrefix="gallery-tab-"
          collapse={collapse}
          renderCollapsibleHeader={() => (
            <View className="gap-3 px-4 pt-1 pb-2">
              <DetailItem icon={Phone} label="الهاتف">
                {phone}
              </DetailItem>
              <View className="flex-row gap-2">
                <Button size="sm" variant="outline">
                  <ButtonIcon as={Phone} />
                  <ButtonText>اتصال</ButtonText>
                </Button>
                <Button size="sm" variant="outline">
                  <ButtonIcon as={Pencil} />
                  <ButtonText>تعديل</ButtonText>
                </Button>
              </View>
            </View>
          )}
        />
      </View>
    </FabProvider>
  );
}
