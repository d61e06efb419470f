/*
 * Lets a clinic choose how digits, amounts, times and teeth are written. The parent checks the
 * edit permission once and hands the result to four small components, each of which reads its own
 * stored preference and saves its own change. A click goes through saveBy to the mutation, and the
 * new value comes back through the preference hook, so no choice is held in local state. The
 * samples on the tiles are built from the clinic's locale and currency.
 */
import Lock from 'lucide-react-native/icons/lock';
import { View } from 'react-native';
import { NoticeBox } from '#/components/NoticeBox';
import { useRefusalText } from '#/components/permissions/useRefusalText';
import { CLINIC_PREFERENCE_COPY } from '#/components/preferences/clinicPreferenceCopy';
import {
  currencyDisplayTiles,
  effectiveNumberingSystem,
  hourCycleOptions,
  numberingSystemTiles,
} from '#/components/preferences/localePreferenceOptions';
import { PreferenceChoice } from '#/components/preferences/PreferenceChoice';
import { PreviewTileChoice } from '#/components/preferences/PreviewTileChoice';
import { SettingsCard } from '#/components/SettingsCard';
import { tellFailure } from '#/components/tellFailure';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import {
  useCurrencyDisplayPreference,
  useHourCyclePreference,
  useNumberingSystemPreference,
  useUpdateCurrencyDisplayPreference,
  useUpdateHourCyclePreference,
  useUpdateNumberingSystemPreference,
} from '#/library/locale/useLocalePreferences';
import { useCan } from '#/library/permissions/useCan';
import { ToothNumberingExample } from '#/records/teeth/numberingChoice/ToothNumberingExample';
import { TOOTH_NUMBERING_TILES } from '#/records/teeth/numberingChoice/toothNumberingOptions';
import { TOOTH_NUMBERING_COPY } from '#/records/teeth/numberingChoice/toothNumberingTexts';
import { useToothNumberingSystem, useUpdateToothNumberingSystem } from '#/records/teeth/useToothNumberingSystem';

/** The formats of numbers, amounts, times and teeth for all members of the clinic. */
export function ClinicPreferences() {
  const { ok, reasons } = useCan({ on: 'organization_settings', action: 'edit' });
  // The second argument is the wording for this page. The hook runs even when editing is allowed,
  // since hooks must be called in the same order on every render.
  const refusal = useRefusalText(
    reasons,
    'هذه الخيارات مشتركة بين جميع أعضاء العيادة، وليس لديك صلاحية تعديل إعداداتها.',
  );
  return (
    <>
      {!ok && (
        <NoticeBox tone="info" icon={Lock} testID="clinic-preferences-refusal">
          {refusal}
        </NoticeBox>
      )}
      <SettingsCard>
        <NumberingSystem isDisabled={!ok} />
        <CurrencyDisplay isDisabled={!ok} />
      </SettingsCard>
      <SettingsCard>
        <HourCycle isDisabled={!ok} />
      </SettingsCard>
      <SettingsCard>
        <ToothNumbering isDisabled={!ok} />
      </SettingsCard>
    </>
  );
}

/**
 * The components below stay visible when disabled, so members without the permission can still see
 * what the clinic uses.
 */
type Props = { isDisabled: boolean };

/** Saves a choice for the whole clinic, and shows a toast if that fails. */
const saveBy =
  <Choice,>({ mutateAsync }: { mutateAsync: (choice: Choice) => Promise<unknown> }) =>
  (choice: Choice) =>
    void tellFailure('ClinicPreferences', mutateAsync(choice), 'تعذّر حفظ تفضيلات العيادة');

/**
 * Gathers what the sample tiles need. The numbering is the effective one: the stored preference is
 * resolved against the locale, so there is a value to show as chosen even when nothing is stored.
 * A clinic with the locale ar_SY and no preference gets latn.
 */
const useSample = () => {
  const { locale } = useLocale();
  const currency = useDefaultCurrency();
  return { locale, currency, numbering: effectiveNumberingSystem(useNumberingSystemPreference(), locale) };
};

function NumberingSystem({ isDisabled }: Props) {
  // The current numbering serves only as the selected value here. It is kept out of the sample,
  // since these tiles present the numbering systems themselves.
  const { numbering, ...sample } = useSample();
  const { title, description } = CLINIC_PREFERENCE_COPY.numberingSystem;
  return (
    <PreviewTileChoice
      title={title}
      hint={description}
      value={numbering}
      options={numberingSystemTiles(sample)}
      onChange={saveBy(useUpdateNumberingSystemPreference())}
      isDisabled={isDisabled}
      testID="numbering-system"
    />
  );
}

/**
 * Here the whole sample is passed on, numbering included, so the amounts on the tiles are built
 * with the digits the clinic uses. The hooks called within the props are still subject to the
 * rules of hooks: none of them may be moved behind a condition.
 */
function CurrencyDisplay({ isDisabled }: Props) {
  const { title, description } = CLINIC_PREFERENCE_COPY.currencyDisplay;
  return (
    <PreviewTileChoice
      title={title}
      hint={description}
      value={useCurrencyDisplayPreference()}
      options={currencyDisplayTiles(useSample())}
      onChange={saveBy(useUpdateCurrencyDisplayPreference())}
      isDisabled={isDisabled}
      testID="currency-display"
    />
  );
}

/**
 * The copy object is spread, so its keys must match the props of PreferenceChoice. The options are
 * made with the locale's own time formatter.
 */
function HourCycle({ isDisabled }: Props) {
  return (
    <PreferenceChoice
      {...CLINIC_PREFERENCE_COPY.hourCycle}
      value={useHourCyclePreference()}
      options={hourCycleOptions(useLocale().hourMinuteFormatterOf)}
      onChange={saveBy(useUpdateHourCyclePreference())}
      isDisabled={isDisabled}
      testID="hour-cycle"
    />
  );
}

function ToothNumbering({ isDisabled }: Props) {
  // Read once and given to both the tiles and the example below them, so the two can't show
  // different systems.
  const system = useToothNumberingSystem();
  const { title, description } = TOOTH_NUMBERING_COPY;
  return (
    <View className="gap-3">
      <PreviewTileChoice
        title={title}
        hint={description}
        value={system}
        options={TOOTH_NUMBERING_TILES}
        onChange={saveBy(useUpdateToothNumberingSystem())}
        isDisabled={isDisabled}
        narrow
        testID="tooth-numbering"
      />
      <ToothNumberingExample numberingSystem={system} testID="tooth-numbering-example" />
    </View>
  );
}
