/*
 * Lays out text boxes, pickers, toggles and tiles, in ordinary and disabled states, for trying
 * them out together. Most controls are controlled by local state; a few text boxes start from a
 * default and keep their own text. Nothing is validated or saved here, and the error shown under
 * the phone number is fixed text.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { Checkbox } from '#/components/Checkbox';
import { CheckboxTile } from '#/components/CheckboxTile';
import { Field } from '#/components/Field';
import { LabelledTextBox } from '#/components/LabelledTextBox';
import { NumberInput } from '#/components/NumberInput';
import type { ComboboxItem } from '#/components/pickers/comboboxItem';
import { MultiSelect, Select } from '#/components/pickers/Select';
import { RadioGroup } from '#/components/RadioGroup';
import { SearchField } from '#/components/SearchField';
import { Slider } from '#/components/Slider';
import { Switch } from '#/components/Switch';
import { ChoiceTiles } from './ChoiceTiles';
import { Sample } from './Sample';

const services = ['حشوة', 'قلع', 'تاج زيركون', 'تقويم', 'تبييض', 'معالجة لبّية'];
/**
 * Builds 5000 options to try the pickers with a long list. The six services repeat, so the running
 * number is what keeps each key unique: index 0 and index 6 share a service but end in 1 and 7. It
 * is built once at module level, so renders reuse the same array and items.
 */
const manyServices = Array.from(
  { length: 5000 },
  (_, index) => `${services[index % services.length]} ${index + 1}`,
).map((name): ComboboxItem => ({ key: name, textValue: name }));

export function FieldsSection() {
  const [name, setName] = useState('تاج زيركون');
  // Holds the whole item, not its key, although it is passed as selectedKey; null means that
  // nothing is chosen yet.
  const [service, setService] = useState<ComboboxItem | null>(null);
  // The three preselected items are the same objects as the first three of the six offered below,
  // since slice copies references.
  const [labels, setLabels] = useState<readonly ComboboxItem[]>(manyServices.slice(0, 3));
  // The type allows null besides a number, so an emptied field need not count as 0.
  const [minutes, setMinutes] = useState<number | null>(45);
  // Shared by the first checkbox and the doctor tile, so ticking either one changes both.
  const [isDone, setIsDone] = useState(true);
  const [isOn, setIsOn] = useState(true);
  const [gender, setGender] = useState<'female' | 'male'>('female');
  const [opacity, setOpacity] = useState(40);
  // Feeds only the search box itself; no list on the screen is filtered by it.
  const [searchTerm, setSearchTerm] = useState('سارة');
  // The disabled checkbox, switch and tile have a fixed false value and merely borrow a setter to
  // satisfy onChange, so they do not mirror the live state beside them. The long select gets all
  // 5000 items, while the multiple select gets just six. Minutes run from 0 to 240, with a step of
  // 10 on a long press.
  return (
    <View className="flex-row flex-wrap gap-6">
      <View className="min-w-72 flex-1">
        <LabelledTextBox label="الاسم" value={name} onChangeText={setName} helper="كما يظهر في الفاتورة" />
        <LabelledTextBox label="رقم الهاتف" defaultValue="٠٩٣٣" error="رقم الهاتف ناقص" />
        <LabelledTextBox label="الصندوق" defaultValue="الصندوق الرئيسي" isDisabled />
        <LabelledTextBox label="ملاحظة" multiline placeholder="مثال: يفضّل المواعيد الصباحية" />
        <SearchField value={searchTerm} onChangeText={setSearchTerm} className="flex-none" />
      </View>
      <View className="min-w-72 flex-1">
        <Field label="الخدمة">
          {() => (
            <Select
              label="الخدمة"
              placeholder="اختر خدمة"
              items={manyServices}
              selectedKey={service}
              onSelectionChange={setService}
              testID="service-select"
            />
          )}
        </Field>
        <Field label="الوسوم">
          {() => (
            <MultiSelect
              label="الوسوم"
              items={manyServices.slice(0, 6)}
              selectedKeys={labels}
              onSelectionChange={setLabels}
              testID="labels-select"
            />
          )}
        </Field>
        <Field label="المدّة">
          {() => (
            <NumberInput
              label="المدّة"
              unit="د"
              value={minutes}
              onChange={setMinutes}
              min={0}
              max={240}
              longPressStep={10}
              testID="minutes"
            />
          )}
        </Field>
        <Sample title="الاختيار">
          <Checkbox label="إظهار المنتهية" isChecked={isDone} onChange={setIsDone} />
          <Checkbox label="معطّل" isChecked={false} isDisabled onChange={setIsDone} />
          <Switch label="التذكير" isOn={isOn} onChange={setIsOn} />
          <Switch label="تذكير معطّل" isOn={false} isDisabled onChange={setIsOn} />
        </Sample>
        <RadioGroup
          label="الجنس"
          className="flex-row gap-4"
          value={gender}
          onChange={setGender}
          options={[
            { value: 'female', label: 'أنثى' },
            { value: 'male', label: 'ذكر' },
          ]}
        />
        <Slider label="الشفافية" value={opacity} onChange={setOpacity} testID="opacity" />
      </View>
      <View className="min-w-72 flex-1 gap-2">
        <CheckboxTile
          value="doctor"
          title="طبيب"
          description="يرى مرضاه ومواعيده، ويضيف المعالجات."
          isChecked={isDone}
          onChange={setIsDone}
        />
        <CheckboxTile
          value="owner"
          title="مالك"
          note="لا يمكن إزالة دور المالك الأخير"
          noteTone="error"
          isChecked={false}
          isDisabled
          onChange={setIsDone}
        />
        <ChoiceTiles />
      </View>
    </View>
  );
}
