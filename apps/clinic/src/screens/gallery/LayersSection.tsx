/*
 * Tries out what opens above the page: layers, menus, a context menu, questions, toasts and
 * tooltips. Most of the callbacks end in one shared `answer`, which is printed in the title of the
 * first sample, so the outcome of an interaction is visible wherever it was started. The question
 * hooks are called once at the top and their functions are used in the press handlers, while the
 * layers and menus receive a trigger function and render their own opening button.
 */
import Archive from 'lucide-react-native/icons/archive';
import MessageCircle from 'lucide-react-native/icons/message-circle';
import Pencil from 'lucide-react-native/icons/pencil';
import Phone from 'lucide-react-native/icons/phone';
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { useAlert, useConfirmAsync, useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { usePrompt } from '#/components/alert/usePrompt';
import { Button, ButtonText } from '#/components/Button';
import { LabelledTextBox } from '#/components/LabelledTextBox';
import { ResponsiveLayer, type TriggerProps } from '#/components/layers/ResponsiveLayer';
import { ResponsiveContextMenu, ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import {
  ResponsiveTooltip,
  ResponsiveTooltipContent,
  ResponsiveTooltipText,
  ResponsiveTooltipTriggerText,
} from '#/components/layers/ResponsiveTooltip';
import { Tooltip, TooltipText } from '#/components/layers/Tooltip';
import { Text } from '#/components/Text';
import { showToast } from '#/components/toast';
import { useCopyable } from '#/components/useCopyable';
import { Sample } from './Sample';

/**
 * Called with a title while rendering; the function it returns receives the trigger props.
 * Spreading them onto the button is what connects it to its layer or menu, so a trigger that
 * dropped them would show a button that opens nothing.
 */
const opener = (title: string) => (props: TriggerProps) => (
  <Button variant="outline" {...props}>
    <ButtonText>{title}</ButtonText>
  </Button>
);

export function LayersSection() {
  // Holds the last outcome as plain text and starts as a dash. It also drives the long menu, where
  // an item is checked when its full name equals the answer. Picking the third service therefore
  // ticks it, and any later answer, such as one from the prompt, clears the tick again because the
  // strings no longer match.
  const [answer, setAnswer] = useState('—');
  // Takes a list of buttons, each with its own callback. The cancel button in the example has
  // none, so choosing it leaves `answer` as it was.
  const alert = useAlert();
  // Awaited, unlike the other questions: the handler pauses until the user decides, then turns a
  // truthy result into yes and anything falsy into no. Declining therefore does change `answer`
  // here.
  const confirm = useConfirmAsync();
  // Works through a callback and not a result. The caller passes just the destructive branch, so
  // there is nothing to run here when the user backs out.
  const confirmDestructive = useConfirmDestructiveAction();
  // `setAnswer` is handed over directly as the callback, so the entered text becomes the answer
  // without any trimming or check for an empty string at this point.
  const prompt = usePrompt();
  // One hook supplies the press handler, the tooltip's props and a text that is used twice, as
  // tooltip content and as the button's caption. On that button the props from `Tooltip` are
  // spread after `onPress`, so an `onPress` among them would replace the copying.
  const { tooltipProps, tooltipText, onPress: copy } = useCopyable('0933 456 789');
  // One element placed twice below, inside the first layer and directly on the page. React mounts
  // each place separately, so the two menus open independently while both report to the same
  // `answer`. Each item names itself through `textValue` because its children are nested elements
  // and not a plain string; the first item even holds two lines of text. The edit item is
  // disabled, and the archive item is marked destructive and set apart by a separator.
  const actions = (
    <ResponsiveMenu label="خيارات المريض" trigger={opener('قائمة')} placement="bottom right" onAction={setAnswer}>
      {({ Item, Icon, Label, Separator }) => (
        <>
          <Item key="call" textValue="اتصال">
            <Icon as={Phone} />
            <View>
              <Label>اتصال</Label>
              <Text className="text-typography-500 text-xs">٠٩٣٣ ٤٥٦ ٧٨٩</Text>
            </View>
          </Item>
          <Item key="whatsapp" textValue="واتساب">
            <Icon as={MessageCircle} />
            <Label>واتساب</Label>
          </Item>
          <Item key="edit" textValue="تعديل" isDisabled>
            <Icon as={Pencil} />
            <Label>تعديل</Label>
          </Item>
          <Separator />
          <Item key="archive" textValue="أرشفة" isDestructive>
            <Icon as={Archive} />
            <Label>أرشفة</Label>
          </Item>
        </>
      )}
    </ResponsiveMenu>
  );
  // The first layer is deliberately crowded: a menu, a second layer and a toast can all be opened
  // from within it, and twenty lines make its content long enough to scroll on a small screen.
  // Anything moved out of it no longer tests stacking. The context menu has no button of its own,
  // so its trigger must attach the ref and both handlers itself. `onContextMenu` goes in through a
  // spread, which TypeScript does not check for unknown props.
  return (
    <>
      <Sample title={`آخر جواب: ${answer}`}>
        <ResponsiveLayer
          title="إضافة معالجة بعنوان طويل لا يتّسع له سطر واحد على شاشة هاتف صغير"
          trigger={opener('نافذة')}
          testID="sample-layer"
          footer={
            <Button className="ms-auto min-w-28">
              <ButtonText>حفظ</ButtonText>
            </Button>
          }
        >
          <LabelledTextBox label="الخدمة" />
          <LabelledTextBox label="السعر" inputMode="decimal" />
          <View className="flex-row gap-2 pb-2">
            {actions}
            <ResponsiveLayer title="نافذة فوق نافذة" trigger={opener('نافذة أخرى')} size="sm">
              <Text>يغلق مفتاح Esc هذه النافذة وحدها.</Text>
            </ResponsiveLayer>
            <Button
              variant="outline"
              onPress={() =>
                showToast({
                  id: 'layer',
                  text: 'تنبيه فوق النافذة',
                  tone: 'warning',
                  place: 'top',
                  action: { label: 'حسنًا', onPress: () => setAnswer('من النافذة') },
                })
              }
            >
              <ButtonText>تنبيه</ButtonText>
            </Button>
          </View>
          {Array.from({ length: 20 }, (_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a fixed list of examples
            <Text key={index} className="py-2">{`سطر طويل رقم ${index + 1}`}</Text>
          ))}
        </ResponsiveLayer>
        <ResponsiveLayer title="بجانب الزرّ" trigger={opener('لوحة بجانب الزرّ')} isAnchored size="sm">
          <Text>على الشاشات الواسعة تفتح هذه اللوحة بجانب زرّها.</Text>
        </ResponsiveLayer>
        {actions}
        <ResponsiveMenu label="كل الخدمات" trigger={opener('قائمة طويلة')} placement="bottom left" onAction={setAnswer}>
          {({ Item, Label }) =>
            Array.from({ length: 60 }, (_, index) => `خدمة ${index + 1} من دليل خدمات العيادة واسمها طويل`).map(
              (name) => (
                <Item key={name} textValue={name} isChecked={name === answer}>
                  <Label>{name}</Label>
                </Item>
              ),
            )
          }
        </ResponsiveMenu>
      </Sample>
      <ResponsiveContextMenu
        onAction={setAnswer}
        trigger={({ ref, onLongPress, onContextMenu }) => (
          <Pressable
            ref={ref}
            role="button"
            onLongPress={onLongPress}
            {...{ onContextMenu }}
            className="h-20 items-center justify-center rounded-md border border-outline-300 border-dashed"
          >
            <Text className="text-sm text-typography-600">اضغط مطوّلًا أو بالزرّ الثاني</Text>
          </Pressable>
        )}
      >
        {({ Item, Label }) => (
          <Item key="paste">
            <Label>لصق</Label>
          </Item>
        )}
      </ResponsiveContextMenu>
      <Sample title="الأسئلة والتنبيهات">
        <Button
          variant="outline"
          onPress={async () => setAnswer((await confirm({ message: 'سيُرسل تذكير إلى المريض.' })) ? 'نعم' : 'لا')}
        >
          <ButtonText>سؤال</ButtonText>
        </Button>
        <Button
          variant="outline"
          action="negative"
          onPress={() =>
            confirmDestructive({
              title: 'حذف المعالجة؟',
              message: 'لا يمكن التراجع عن الحذف.',
              // Runs after the user has confirmed, so a real deletion would belong here and not in
              // the button's `onPress`.
              onDestructiveActionPress: () => setAnswer('حُذفت'),
            })
          }
        >
          <ButtonText>حذف</ButtonText>
        </Button>
        <Button
          variant="outline"
          onPress={() =>
            alert('هذا الموعد من سلسلة مواعيد', 'ما الذي تريد تغييره؟', [
              { text: 'هذا الموعد وكل ما بعده من مواعيد هذه السلسلة', onPress: () => setAnswer('ما بعده') },
              { text: 'هذا الموعد وحده', onPress: () => setAnswer('وحده') },
              { text: 'العودة دون تغيير أيّ موعد', style: 'cancel' },
            ])
          }
        >
          <ButtonText>ثلاثة أجوبة</ButtonText>
        </Button>
        <Button variant="outline" onPress={() => prompt('اسم الوسم', undefined, setAnswer, { placeholder: 'VIP' })}>
          <ButtonText>إدخال نصّ</ButtonText>
        </Button>
        <Button
          variant="outline"
          onPress={() =>
            showToast({
              id: 'saved',
              text: 'حُفظت الدفعة',
              action: { label: 'تراجع', onPress: () => setAnswer('تراجع') },
            })
          }
        >
          <ButtonText>تنبيه عابر</ButtonText>
        </Button>
        <Tooltip content={<TooltipText>{tooltipText}</TooltipText>} {...tooltipProps}>
          {(props) => (
            <Button variant="outline" onPress={copy} {...props}>
              <ButtonText>{tooltipText}</ButtonText>
            </Button>
          )}
        </Tooltip>
        <ResponsiveTooltip
          title="كيف تُحسب الاقتراحات"
          trigger={(props) => <ResponsiveTooltipTriggerText {...props}>لماذا؟</ResponsiveTooltipTriggerText>}
        >
          <ResponsiveTooltipContent>
            <ResponsiveTooltipText>من مواعيد الأشهر الستّة الماضية.</ResponsiveTooltipText>
          </ResponsiveTooltipContent>
        </ResponsiveTooltip>
      </Sample>
    </>
  );
}
