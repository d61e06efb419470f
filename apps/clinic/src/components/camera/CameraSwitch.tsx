/*
 * Offers the change of camera in the form that `mode` asks for: nothing, a button that toggles, or
 * a menu of all devices. The list, the current camera and both handlers come from the caller, so
 * nothing is kept here.
 */
import SwitchCamera from 'lucide-react-native/icons/switch-camera';
import { Button, ButtonIcon, type ButtonProps, ButtonText } from '../Button';
import { ResponsiveMenu } from '../layers/ResponsiveMenu';
import type { useCameraDevices } from './useCameraDevices';

const LABEL = 'تبديل الكاميرا';

/**
 * `props` are spread last, so that the menu's trigger can add to or replace the button's own.
 */
const SwitchButton = (props: ButtonProps) => (
  <Button variant="link" size="sm" testID="camera-switch" {...props}>
    <ButtonIcon as={SwitchCamera} />
    <ButtonText>{LABEL}</ButtonText>
  </Button>
);

type Props = Pick<ReturnType<typeof useCameraDevices>, 'devices' | 'mode' | 'currentId' | 'select' | 'toggle'>;

/** Goes to another camera, where there is one. */
export function CameraSwitch({ devices, mode, currentId, select, toggle }: Props) {
  if (mode === 'none') return null;
  if (mode === 'toggle') return <SwitchButton onPress={toggle} />;
  // In the remaining mode, the item whose `deviceId` equals `currentId` is checked.
  return (
    <ResponsiveMenu label={LABEL} onAction={select} trigger={(trigger) => <SwitchButton {...trigger} />}>
      {({ Item, Label }) =>
        devices.map(({ deviceId, label }) => (
          <Item key={deviceId} isChecked={deviceId === currentId} textValue={label}>
            <Label>{label}</Label>
          </Item>
        ))
      }
    </ResponsiveMenu>
  );
}
