import type { PlatformPermission } from '@quorvelane/domain/platformPermissions';
import Plus from 'lucide-react-native/icons/plus';
import { type ComponentProps, type ReactNode, useState } from 'react';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { FabProvider } from '#/components/floating/FabProvider';
import { BottomSheetFab } from '#/components/floating/MultipleFab';
import type { IconComponent } from '#/components/Icon';
import type { TriggerProps } from '#/components/layers/ResponsiveLayer';
import { StepUpButtonIcon } from '#/components/permissions/StepUpIcons';
import { useIsTouch } from '#/components/viewport';
import { SuperadminScreen } from './SuperadminScreen';

/** The props of a form for a new entry, which its page provides. */
export type AddingFormProps = {
  isOpen: boolean;
  onOpen: () => void;
  onClose: () => void;
  /** Renders the button that opens the form. */
  trigger?: (props: TriggerProps) => ReactNode;
};

type Adding = {
  label: string;
  icon?: IconComponent;
  /** The permission for adding, if it demands a second factor. */
  stepUp?: PlatformPermission;
  testID: string;
};

/** A button in the header. On touch devices it floats over the list instead. */
const AddButton = ({ label, icon = Plus, stepUp, testID, ...trigger }: Adding & TriggerProps) =>
  useIsTouch() ? (
    <BottomSheetFab
      {...trigger}
      icon={icon}
      label={label}
      placement="bottom left"
      stepUp={stepUp}
      testID={`${testID}-fab`}
    />
  ) : (
    <Button {...trigger} size="sm" testID={testID}>
      <ButtonIcon as={icon} />
      <ButtonText>{label}</ButtonText>
      {stepUp && <StepUpButtonIcon permission={stepUp} iconComponent={ButtonIcon} />}
    </Button>
  );

type Props = Omit<ComponentProps<typeof SuperadminScreen>, 'headerRight' | 'children'> & {
  /** The button that adds an entry; false if the operator may not. */
  adding: Adding | false;
  form: (props: AddingFormProps) => ReactNode;
  /** The page, which may open the form as well. */
  children: (openForm: () => void) => ReactNode;
};

/** A page of the console with a list to which something can be added. */
export function AddingScreen({ adding, form, children, ...screen }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  const open = () => setIsOpen(true);
  const trigger = (props: TriggerProps) => adding && <AddButton {...adding} {...props} />;
  return (
    <FabProvider>
      <SuperadminScreen
        {...screen}
        headerRight={() => form({ isOpen, onOpen: open, onClose: () => setIsOpen(false), trigger })}
      >
        {children(open)}
      </SuperadminScreen>
    </FabProvider>
  );
}
