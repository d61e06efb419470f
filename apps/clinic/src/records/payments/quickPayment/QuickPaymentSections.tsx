/*
 * Arranges the parts of the payment form by the size of the viewport. Wide layouts put payer,
 * amount and details in a scrolling side column next to the payables; otherwise the head stays on
 * top, and an accordion shows either the payables or the details. The parts come in as ready
 * nodes, so this holds no payment data and reads just the form's errors.
 */
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { Accordion, AccordionSection } from '#/components/Accordion';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';
import { Text } from '#/components/Text';
import { useViewport } from '#/components/viewport';
import { isQuickPaymentColumns } from './isQuickPaymentColumns';
import { useFocusScrollLock } from './useFocusScrollLock';

type Props = {
  /** The payer and the amount. */
  head: ReactNode;
  /** Date and note. `detailsSummary` stands for them while their section is closed. */
  details: ReactNode;
  /**
   * Used in the accordion only, since the columns show the details themselves.
   */
  detailsSummary: ReactNode;
  /**
   * Gets the height that is left, with no ScrollView around it in either layout, so a long list
   * has to scroll by itself.
   */
  payables: ReactNode;
  payablesTitle: string;
  /** Above the list. */
  payablesSummary: ReactNode;
  /** Below the list, in two columns only. */
  payablesResult: ReactNode;
};

/** The parts of a payment: in two columns where there is room, else one below the other. */
export function QuickPaymentSections({
  head,
  details,
  detailsSummary,
  payables,
  payablesTitle,
  payablesSummary,
  payablesResult,
}: Props) {
  const viewport = useViewport();
  const errors = useFieldErrors();
  // Called in both layouts, as hooks must be, though only the accordion attaches it.
  const lockScroll = useFocusScrollLock();
  const isColumns = isQuickPaymentColumns(viewport);
  // A set height gives the flexible parts inside something to fill and scroll in. In a viewport
  // 800 high, that is 416 for columns and 608 for the accordion.
  const box = {
    testID: 'quick-payment-sections',
    dataSet: { layout: isColumns ? 'columns' : 'accordion' },
    style: { height: viewport.height * (isColumns ? 0.52 : 0.76) },
  };
  // Crossing this limit mounts the parts anew, so whatever must survive a resize belongs in the
  // form, not in their local state.
  if (isColumns) {
    return (
      <View {...box} className="min-h-0 shrink flex-row border-outline-200 border-t">
        <View className="w-[315px] shrink-0 border-outline-200 border-e">
          <ScrollView keyboardShouldPersistTaps="handled" contentContainerClassName="p-4">
            {head}
            {details}
          </ScrollView>
        </View>
        <View className="min-w-0 flex-1">
          <View className="min-h-11 shrink-0 flex-row items-center justify-between gap-3 px-4 pt-1">
            <Text className="font-semibold text-sm text-typography-700">{payablesTitle}</Text>
            {payablesSummary}
          </View>
          <View className="min-h-0 flex-1">{payables}</View>
          {payablesResult}
        </View>
      </View>
    );
  }
  return (
    <View {...box} ref={lockScroll} className="min-h-0 shrink overflow-hidden">
      <View className="shrink-0 px-4 pt-1">{head}</View>
      <Accordion isSingle initiallyOpened={['payables']} className="min-h-0 flex-1">
        <AccordionSection isFilling value="payables" title={payablesTitle} testID="quick-payment-section-payables">
          <View className="shrink-0 px-4 pb-1">{payablesSummary}</View>
          {payables}
        </AccordionSection>
        <AccordionSection
          isFilling
          value="details"
          title="التاريخ والملاحظات"
          summary={detailsSummary}
          hasError={'paid_at' in errors || 'notes' in errors}
          className="border-b-0"
          testID="quick-payment-section-details"
        >
          <ScrollView keyboardShouldPersistTaps="handled" contentContainerClassName="p-4 pt-1">
            {details}
          </ScrollView>
        </AccordionSection>
      </Accordion>
    </View>
  );
}
