/*
 * Renders one select whose label has both a plain text and a richer node, and checks that the node
 * is what is drawn while the text goes into the accessible name.
 */
import { render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { expect, it } from 'vitest';
import { FieldLabel } from '#/components/Field';
import { Text } from '#/components/Text';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { windowMetrics } from '#test/windowMetrics';
import { SelectField } from './choiceFields';
import { EnhancedForm } from './EnhancedForm';

it('draws a label that is more than a text, and tells screen readers its text', () => {
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY">
        <EnhancedForm onSubmit={() => {}} initialValues={{ chair: 'one' }}>
          <SelectField<{ chair: string }>
            name="chair"
            label={{ text: 'الكرسي', node: <Text>الكرسي، يتبدّل كل يوم</Text> }}
            labelComponent={(props) => <FieldLabel {...props} isRequired />}
            items={[{ key: 'one', textValue: 'الأول' }]}
          />
        </EnhancedForm>
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  // The trailing asterisk comes from `isRequired` in the custom `labelComponent`, so this also
  // proves that the component given is used.
  expect(screen.getByText('الكرسي، يتبدّل كل يوم').parentElement?.textContent).toBe('الكرسي، يتبدّل كل يوم *');
  // `getByRole` throws when nothing matches, so it needs no `expect`; the name joins the label's
  // text and the chosen item's `textValue`.
  screen.getByRole('combobox', { name: 'الكرسي: الأول' });
});
