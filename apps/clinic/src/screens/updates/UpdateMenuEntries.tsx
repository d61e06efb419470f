import { useValue } from '@legendapp/state/react';
import Download from 'lucide-react-native/icons/download';
import { View } from 'react-native';
import { menuParts } from '../../components/layers/MenuParts';
import { Text } from '../../components/Text';
import { applyFoundUpdateOrTell } from '../../components/updates/applyFoundUpdate';
import { isInstallableUpdate, updateState$ } from '../../library/installOrUpdate/updateState';

const { Item, Label, Icon, Separator } = menuParts;

export default function UpdateMenuEntries() {
  const isUpdateFound = isInstallableUpdate(useValue(updateState$));
  return (
    isUpdateFound && (
      <>
        <Item
          textValue="تحديث التطبيق"
          testID="apply-update"
          className="bg-primary-50"
          onPress={() => void applyFoundUpdateOrTell()}
        >
          <Icon as={Download} className="text-primary-700" />
          <View className="shrink">
            <Label className="font-semibold text-primary-800">تحديث التطبيق</Label>
            <Text className="text-typography-500 text-xs">يتوفّر إصدار جديد</Text>
          </View>
        </Item>
        <Separator />
      </>
    )
  );
}
