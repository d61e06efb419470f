/*
 * Draws the question of how to open WhatsApp, with one pressable row for each method in
 * `WHATSAPP_METHOD_ORDER`. It keeps no state: pressing a row hands its method to `onSubmit`, and
 * closing the layer calls `onClose`. Neither hides the dialog by itself; the owner does that by
 * changing `isOpen`.
 */
import { Pressable, View } from 'react-native';
import { WHATSAPP_METHOD_LABELS, WHATSAPP_METHOD_ORDER, type WhatsAppMethod } from '#/library/whatsapp/whatsAppMethods';
import { Icon } from '../Icon';
import { MonitorIcon, WhatsAppIcon } from '../icons';
import { ResponsiveLayer } from '../layers/ResponsiveLayer';
import { Text } from '../Text';

/**
 * The rows look their icon up by method, so each method in `WHATSAPP_METHOD_ORDER` needs an entry
 * here.
 */
const icons = { app: WhatsAppIcon, web: MonitorIcon };

type Props = { isOpen: boolean; onClose: () => void; onSubmit: (method: WhatsAppMethod) => void };

/** Asked once on a device that has both; the answer can be changed in the settings. */
const WhatsAppMethodPromptDialog = ({ isOpen, onClose, onSubmit }: Props) => (
  <ResponsiveLayer title="طريقة فتح واتساب" size="sm" isOpen={isOpen} onClose={onClose} testID="whatsapp-method-prompt">
    <View className="gap-2 pb-4">
      {WHATSAPP_METHOD_ORDER.map((method) => (
        <Pressable
          key={method}
          role="button"
          testID={`whatsapp-method-${method}`}
          onPress={() => onSubmit(method)}
          className="min-h-14 flex-row items-center gap-3 rounded-md border border-outline-300 px-4 py-2 active:bg-background-200 web:hover:bg-background-100"
        >
          <Icon as={icons[method]} className="size-5 text-typography-600" />
          <View className="shrink">
            <Text className="font-medium text-sm">{WHATSAPP_METHOD_LABELS[method].title}</Text>
            <Text className="text-typography-500 text-xs">{WHATSAPP_METHOD_LABELS[method].description}</Text>
          </View>
        </Pressable>
      ))}
      <Text className="text-typography-500 text-xs">سنتذكّر اختيارك على هذا الجهاز.</Text>
    </View>
  </ResponsiveLayer>
);

/**
 * The provider reaches this module through a dynamic `import()` that it gives to `lazyPart`.
 */
export default WhatsAppMethodPromptDialog;
