/*
 * Turns the list of assignable doctors into picker props. Names pass through `withName` both in
 * the list and for the chosen item, so a nameless member reads the same in both places. Entries
 * that stand for no member keep the picker's own look.
 */
import { type ComboboxItem, isNewComboboxItem } from '#/components/pickers/comboboxItem';
import type { RenderItem } from '#/components/pickers/OptionRow';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { DoctorFace } from './DoctorFace';
import type { AssignedDoctorListOptions } from './memberQueries';
import { OrganizationMemberComboboxItem } from './OrganizationMemberComboboxItem';
import { useAssignedDoctorsList } from './useAssignedDoctorsList';

/**
 * The spread comes first, so that the new text wins. `||` also replaces an empty string, which
 * `??` would keep.
 */
const withName = <Doctor extends { textValue: string }>(doctor: Doctor) => ({
  ...doctor,
  textValue: doctor.textValue || '(مجهول الاسم)',
});

/**
 * An item with a null key or a newly typed one is no member, so the picker's default rendering is
 * used for it.
 */
const renderDoctor: RenderItem = (item, state) =>
  item.key === null || isNewComboboxItem(item) ? (
    state.defaultRender(item, state)
  ) : (
    <OrganizationMemberComboboxItem item={item} {...state} />
  );

/**
 * Without a key or a name there is no face to show, so the icon is left out.
 */
const renderFace = ({ key, textValue, user_id }: ComboboxItem) =>
  key !== null && textValue ? (
    <DoctorFace userId={user_id as string | null} name={textValue} className="size-6" />
  ) : null;

/** The props that turn any picker into one of doctors. */
export const useDoctorPicker = (options?: AssignedDoctorListOptions) => {
  const { items, inputValue, onInputChange, loadingState, error, getTextValueWithExtraPropsForItem } =
    useAssignedDoctorsList(options);
  return {
    items: items.map(withName),
    inputValue,
    onInputChange,
    loadingState,
    error,
    // The name may have to be read from the database first, so the placeholder is applied to the
    // awaited result.
    getTextValueWithExtraPropsForItem: async (item: ComboboxItem) =>
      withName(await getTextValueWithExtraPropsForItem(item)),
    textComponent: SensitiveText,
    renderChosenIcon: renderFace,
    children: renderDoctor,
  };
};

export type DoctorPicker = ReturnType<typeof useDoctorPicker>;
