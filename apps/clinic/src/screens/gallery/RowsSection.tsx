/*
 * Shows list rows, a stack of steps that can be reordered, and three accordions. Presses on the
 * rows and on their menus write a short key into one piece of state, and the title of the first
 * sample prints it, so it is visible which target received the press. The steps keep their order
 * in state of their own. The accordions take fixed content and have no link to the rest.
 */
import Clock from 'lucide-react-native/icons/clock';
import Ellipsis from 'lucide-react-native/icons/ellipsis';
import HandCoins from 'lucide-react-native/icons/hand-coins';
import { useState } from 'react';
import { View } from 'react-native';
import { Accordion, AccordionSection } from '#/components/Accordion';
import { Avatar } from '#/components/Avatar';
import { EditableAccordion } from '#/components/EditableAccordion';
import { HStackWithDividers } from '#/components/HStackWithDividers';
import { IconButton } from '#/components/IconButton';
import { LabelledTextBox } from '#/components/LabelledTextBox';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { WholeParts } from '#/components/lists/WholeParts';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { DraggableStack } from '#/components/moving/DraggableStack';
import { DraggableWithHandle } from '#/components/moving/DraggableWithHandle';
import { Text } from '#/components/Text';
import { Sample } from './Sample';

/**
 * Handed to WholeParts as four separate strings, not as one joined text, so the component knows
 * where each part begins and ends.
 */
const PAYMENT = ['تاج زيركون', '٢٢ كانون الأول', 'صندوق الدولار', 'دفعها والده قبل السفر إلى دمشق'];

/**
 * Passes the key of the chosen item to `onAction`. The rows give it `setPressed`, so choosing the
 * item shows 'menu' in the title, while a press on the row itself shows the row's own key. The
 * trigger props are spread last, so they win over the icon button's own props if names collide.
 */
const RowMenu = ({ onAction }: { onAction: (key: string) => void }) => (
  <ResponsiveMenu
    placement="bottom left"
    onAction={onAction}
    trigger={(trigger) => <IconButton icon={Ellipsis} look="row" label="خيارات الصفّ" {...trigger} />}
  >
    {({ Item, Label }) => (
      <Item key="menu">
        <Label>اتصال</Label>
      </Item>
    )}
  </ResponsiveMenu>
);

/**
 * The texts double as row ids and labels in the stack, so they must stay distinct: two equal steps
 * could not be told apart when one is moved.
 */
const STEPS = ['طبعة وتحضير', 'تجربة المعدن', 'تجربة الخزف', 'إلصاق التاج', 'مراجعة بعد أسبوع'];

/**
 * The stack is controlled: it reports a new order and shows it only once the state has been
 * updated and passed back as `ids`. The order lasts as long as this component is mounted.
 */
const Steps = () => {
  // Starts from STEPS and never changes that array. The disabled row is found by comparing with
  // `STEPS[3]`, so the same step stays disabled wherever it ends up, not whichever row happens to
  // be fourth.
  const [steps, setSteps] = useState<readonly string[]>(STEPS);
  // The moved id is ignored, because the second argument already holds the complete order. Moving
  // the last of the five steps to the top gives the order 5, 1, 2, 3, 4, which simply replaces the
  // old one.
  const reorder = (_: string, order: readonly string[]) => setSteps(order);
  return (
    <View className="w-72" testID="steps">
      <DraggableStack
        ids={steps}
        onMove={reorder}
        renderRow={(step) => (
          <DraggableWithHandle id={step} label={step} disabled={step === STEPS[3]} className="h-14">
            <Text className="shrink text-sm">{step}</Text>
          </DraggableWithHandle>
        )}
      />
    </View>
  );
};

/**
 * The four rows differ on purpose in what they fill: a menu, a divided line of two amounts, an
 * avatar with a side amount, and a link with long text. In the accordions `initiallyOpened` refers
 * to a section by its `value`, so renaming 'payables' means changing both places.
 * EditableAccordion takes its sections as data instead of children, and only the first of them has
 * an `editLabel`.
 */
export function RowsSection() {
  // Holds a dash until the first press, then 'row', 'second', 'third' or 'menu'. Both menus report
  // the same 'menu', so the title does not tell which row it belonged to. The fourth row has an
  // `href` and no `onPress`, so it leaves this value alone.
  const [pressed, setPressed] = useState('—');
  return (
    <>
      <Sample title={`آخر ما ضُغط: ${pressed}`}>
        <View className="w-full max-w-[560px]">
          <ListDetailItem
            testID="row-first"
            variant="even"
            main="عبد الرحمن الخطيب"
            sub="٠٩٣٣ ٤٥٦ ٧٨٩"
            onPress={() => setPressed('row')}
            actions={<RowMenu onAction={setPressed} />}
          />
          <ListDetailItem
            variant="odd"
            main="هبة الله السيّد"
            subWrapper={HStackWithDividers}
            sub={[
              <StyledCurrency key="usd" amount={45} currency="USD" variant="negative" size="sm" />,
              <StyledCurrency key="syp" amount={185_000} currency="SYP" variant="negative" size="sm" />,
            ]}
            onPress={() => setPressed('second')}
            actions={<RowMenu onAction={setPressed} />}
          />
          <ListDetailItem
            testID="row-third"
            isActive
            media={<Avatar name="محمّد نور الدين قبّاني" />}
            main="محمّد نور الدين قبّاني"
            sub={<WholeParts>{PAYMENT}</WholeParts>}
            side={<StyledCurrency amount={1150} currency="USD" />}
            onPress={() => setPressed('third')}
          />
          <ListDetailItem
            navigates
            href="/gallery"
            main="مخبر النور للتعويضات السنّيّة والتقويم، فرع شارع بغداد مقابل المدرسة"
            fullWidthSub="يُسلّم خلال ثلاثة أيّام عمل، ويستقبل الطبعات الرقميّة والورقيّة حتّى الخامسة مساءً."
          />
        </View>
      </Sample>
      <Sample title="صفوف تُرتَّب بالسحب، أو من قائمة المقبض">
        <Steps />
      </Sample>
      <View className="flex-row flex-wrap gap-6">
        <View className="min-w-72 flex-1">
          <Accordion isSingle initiallyOpened={['payables']}>
            <AccordionSection testID="section-payables" value="payables" title="المعالجات" icon={HandCoins}>
              <LabelledTextBox label="المبلغ" />
            </AccordionSection>
            <AccordionSection testID="section-details" value="details" title="التاريخ والملاحظات">
              <LabelledTextBox label="ملاحظة الدفعة" />
            </AccordionSection>
          </Accordion>
        </View>
        <View className="min-w-72 flex-1">
          <Accordion>
            <AccordionSection value="sat" title="السبت" summary="٩:٠٠ – ١٧:٠٠" icon={Clock}>
              <Text className="text-sm">العيادة مفتوحة</Text>
            </AccordionSection>
            <AccordionSection value="sun" title="الأحد" summary="النهاية قبل البداية" icon={Clock} hasError>
              <Text className="text-sm">صحّح وقت النهاية</Text>
            </AccordionSection>
          </Accordion>
        </View>
        <View className="min-w-72 flex-1">
          <EditableAccordion
            sections={[
              {
                value: 'pay',
                icon: HandCoins,
                iconClassName: 'text-primary-700',
                title: 'الاشتراك',
                summary: 'حتى نهاية السنة',
                editLabel: 'تمديد الاشتراك',
                hasError: false,
                content: <LabelledTextBox label="آخر يوم" />,
              },
              {
                value: 'hours',
                icon: Clock,
                title: 'الدوام',
                summary: 'النهاية قبل البداية',
                summaryTextSize: 'sm',
                hasError: true,
                content: <LabelledTextBox label="النهاية" />,
              },
            ]}
          />
        </View>
      </View>
    </>
  );
}
