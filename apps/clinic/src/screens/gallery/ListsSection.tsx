/*
 * Collects the small parts that lists and detail pages are built from: badges, label chips,
 * avatars, progress bars, tabs, swipeable pages and section headings. Most are drawn with fixed
 * values. The interactive ones keep just enough local state to respond: the tab group, one label
 * chip and the carousel each have their own, and none of them affects the others. The armchair
 * chip answers with toasts instead, and its edit and remove actions share one toast id.
 */
import Armchair from 'lucide-react-native/icons/armchair';
import CalendarClock from 'lucide-react-native/icons/calendar-clock';
import CircleDot from 'lucide-react-native/icons/circle-dot';
import Hourglass from 'lucide-react-native/icons/hourglass';
import UserX from 'lucide-react-native/icons/user-x';
import { useState } from 'react';
import { View } from 'react-native';
import { Avatar } from '#/components/Avatar';
import { AiSectionTitle } from '#/components/ai/AiSectionTitle';
import { Badge } from '#/components/Badge';
import { Button, ButtonText } from '#/components/Button';
import { HStackWithDividers } from '#/components/HStackWithDividers';
import { LabelChip } from '#/components/LabelChip';
import { ProgressBar } from '#/components/ProgressBar';
import { SectionHeader } from '#/components/SectionHeader';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { PageDots } from '#/components/tabs/PageDots';
import { TabGroup } from '#/components/tabs/TabGroup';
import { TabPages } from '#/components/tabs/TabPages';
import { showToast } from '#/components/toast';
import { Sample } from './Sample';

/**
 * The sentences double as the page keys, so they must differ from one another. The middle one is
 * much longer than its neighbours, which gives pages of unequal content to fit to one height.
 */
const NEWS = [
  'يقرأ المريض موعده بتوقيت العيادة.',
  'تُقلَّب الصفحات بالإصبع، وبالنقاط تحتها لمن يستعمل الفأرة أو لوحة المفاتيح. وكلّها بارتفاع أطولها.',
  'أصبح البحث أسرع.',
];

/**
 * `TabPages` passes the position of the page it is drawing, not its key, so the text is looked up
 * in `NEWS` by index. The inner view has `grow` so that a short page's background fills the height
 * set by the longest one.
 */
const Carousel = () => {
  // The single source for both controls: turning a page and selecting a dot both set it, which
  // keeps them in step. It counts from zero, so the three sentences use 0 to 2.
  const [page, setPage] = useState(0);
  return (
    <View className="w-72 max-w-full gap-2" testID="carousel">
      <TabPages keys={NEWS} index={page} onTurn={setPage} isLocked={false} isQuick isFitted>
        {(place) => (
          <View className="grow rounded-lg bg-background-100 p-4">
            <Text className="text-sm">{NEWS[place]}</Text>
          </View>
        )}
      </TabPages>
      <PageDots count={NEWS.length} currentIndex={page} onSelect={setPage} />
    </View>
  );
};

export function ListsSection() {
  // Typed as a union so that `setTab` accepts just the two values listed in `items`. The choice
  // moves the selection and switches no content.
  const [tab, setTab] = useState<'list' | 'chart'>('list');
  // Makes the VIP chip a controlled toggle: the chip reports the press, and the new value comes
  // back through `isSelected`. It starts selected.
  const [isVip, setIsVip] = useState(true);
  return (
    <>
      <Sample title="حالة يقولها النظام">
        <Badge tone="info" icon={CircleDot}>
          جارية
        </Badge>
        <Badge tone="warning" icon={Hourglass}>
          في الانتظار
        </Badge>
        <Badge tone="error" icon={UserX}>
          لم يحضر
        </Badge>
        <Badge tone="secondary" icon={CalendarClock}>
          قادمة
        </Badge>
      </Sample>
      <Sample title="لون يختاره المستخدم">
        <LabelChip label={{ label: 'حسّاسية بنسلين', hex_color: '#dc2626' }} />
        <LabelChip label={{ label: 'تقويم', hex_color: '#0891b2' }} searchTerm="قويم" />
        <LabelChip label={{ label: 'بلا لون' }} highlighted />
        <LabelChip
          label={{ label: 'VIP', hex_color: '#7c3aed' }}
          size="sm"
          isSelected={isVip}
          onToggle={() => setIsVip(!isVip)}
        />
        <LabelChip
          label={{ label: 'الكرسي الأوّل', hex_color: '#0d9488' }}
          size="sm"
          iconComponent={Armchair}
          onEdit={() => showToast({ id: 'chair', text: 'تعديل الكرسي' })}
          onRemove={() => showToast({ id: 'chair', text: 'حُذف الكرسي', tone: 'warning', place: 'top' })}
        />
      </Sample>
      <Sample title="الوجوه والتقدّم">
        <Avatar name="ليان درويش" size="sm" />
        <Avatar name="يوسف الأحمد" />
        <Avatar name="هبة الله" size="lg" />
        <ProgressBar value={0.46} className="w-40" />
        <ProgressBar value={null} tone="positive" className="w-40" />
      </Sample>
      <TabGroup
        value={tab}
        onChange={setTab}
        items={[
          { value: 'list', label: 'قائمة' },
          { value: 'chart', label: 'رسم بياني' },
        ]}
      />
      <Sample title="صفحات تُقلَّب">
        <Carousel />
      </Sample>
      <View>
        <SectionHeader title="الحسابات">
          <Button variant="link" size="sm">
            <ButtonText>إدارة</ButtonText>
          </Button>
        </SectionHeader>
        <HStackWithDividers className="px-4">
          <SensitiveText className="text-sm">محمّد نور الدين قبّاني</SensitiveText>
          <Text className="text-sm text-typography-500">١١٠٣</Text>
          <Text className="text-error-600 text-sm">١٬١٥٠ ل.س</Text>
        </HStackWithDividers>
      </View>
      <AiSectionTitle>اقتراحات</AiSectionTitle>
    </>
  );
}
