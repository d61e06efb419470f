/*
 * Warns beside the insights figures when currency conversion affects them, using the currency
 * status that comes with those figures. Converted amounts and missing conversions are judged
 * separately, so one notice, both or none can appear.
 */
import Info from 'lucide-react-native/icons/info';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { View } from 'react-native';
import { NoticeBox } from '#/components/NoticeBox';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useInsightsFigures } from './figures/useInsightsFigures';

/** Says what limits the figures: amounts that were converted, and some that could not be. */
export function CurrencyAlerts() {
  const { numberFormatter } = useLocale();
  const { currencyDataStatus: status } = useInsightsFigures();
  // Treatments and transactions share one notice: 2 and 1 missing give 3 records.
  const missing = status.missing_treatment_conversions + status.missing_transaction_conversions;
  // Without this, the padded wrapper would still take up room with nothing in it.
  if (!status.has_mixed_currencies && missing === 0) return null;
  return (
    <View className="gap-2 px-3 md:px-6 lg:flex-row lg:gap-3">
      {Boolean(status.has_mixed_currencies) && (
        <NoticeBox {...NOTE} tone="info" icon={Info}>
          تتضمن هذه الإحصائيات قيماً محولة من عملات أخرى بناءً على أسعار الصرف المسجلة
        </NoticeBox>
      )}
      {missing > 0 && (
        <NoticeBox {...NOTE} tone="warning" icon={TriangleAlert} testID="missing-conversions">
          {`قد تكون البيانات غير مكتملة: ${numberFormatter.format(missing)} سجل/سجلات تفتقر إلى بيانات تحويل العملات.`}
        </NoticeBox>
      )}
    </View>
  );
}

/**
 * Declared after the component but read only when it renders, by which time the module has
 * finished loading.
 */
const NOTE = { isOutlined: true, className: 'lg:w-1/2 lg:shrink' } as const;
