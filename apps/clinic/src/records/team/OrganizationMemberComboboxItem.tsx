/*
 * Draws a member's option as a face, the picker's default content, and a note at the end if the
 * item has one as a string. An item without a name passes an empty one to the face.
 */
import type { ComboboxItem } from '#/components/pickers/comboboxItem';
import type { RenderItem } from '#/components/pickers/OptionRow';
import { Text } from '#/components/Text';
import { DoctorFace } from './DoctorFace';

type Props = { item: ComboboxItem } & Parameters<RenderItem>[1];

/** A member in a picker's list. */
export const OrganizationMemberComboboxItem = ({ item, defaultRender, ...state }: Props) => (
  <>
    <DoctorFace userId={item.user_id as string | null} name={item.textValue ?? ''} className="size-7" />
    {defaultRender(item, state)}
    {typeof item.note === 'string' && (
      <Text numberOfLines={1} className="shrink-0 text-warning-700 text-xs">
        {item.note}
      </Text>
    )}
  </>
);
