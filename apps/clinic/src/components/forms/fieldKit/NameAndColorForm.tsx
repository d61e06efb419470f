import type { RefObject } from 'react';
import type { TextInput } from 'react-native';
import { ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { required } from '../validators';
import { AddFooter } from './AddFooter';
import { TextField } from './textFields';
import { ColorPickerField } from './valueFields';

export type NameAndColor = { label?: string | null; hex_color?: string | null };

export type NameAndColorFormProps = {
  initialFocusRef?: RefObject<TextInput | null>;
  isEditMode?: boolean;
};

type Props = NameAndColorFormProps & {
  nameLabel: string;
  namePlaceholder?: string;
  colorLabel: string;
  /** Names the field of the name, "chair-name", and the button, "save-chair". */
  testID: string;
};

/**
 * The whole body of a layer in which a thing gets its name and colour, `label` and `hex_color`. It scrolls by itself:
 * the layer must not.
 */
export const NameAndColorForm = ({
  initialFocusRef,
  nameLabel,
  namePlaceholder,
  colorLabel,
  testID,
  ...footer
}: Props) => (
  <>
    <ResponsiveLayerScrollView contentContainerClassName="p-4 pt-1">
      <TextField<NameAndColor>
        ref={initialFocusRef}
        name="label"
        label={nameLabel}
        placeholder={namePlaceholder}
        validate={required}
        returnKeyType="done"
        testID={`${testID}-name`}
      />
      <ColorPickerField<NameAndColor> name="hex_color" label={colorLabel} />
    </ResponsiveLayerScrollView>
    <AddFooter {...footer} testID={`save-${testID}`} />
  </>
);
