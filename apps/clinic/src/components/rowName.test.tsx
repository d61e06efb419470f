/*
 * Checks that controls in a list row carry the row's name, so that equal buttons of different rows
 * can be told apart by screen readers. A row with a plain button, a menu and a layer is rendered
 * in a test clinic, then the layer is opened to see that the name stops there.
 */
import { screen } from '@testing-library/react';
import Pencil from 'lucide-react-native/icons/pencil';
import { expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { Button, ButtonText } from './Button';
import { IconButton } from './IconButton';
import { ActionsMenu } from './layers/ActionsMenu';
import { ResponsiveLayer } from './layers/ResponsiveLayer';
import { ListDetailItem } from './lists/ListDetailItem';

it('adds the row’s name to the labels of its controls, but not in a layer that they open', async () => {
  const clinic = await openTestClinic();
  const user = await clinic.show(
    <ListDetailItem
      main="صيانة الضاغط"
      actions={
        <>
          <Button>
            <ButtonText>أرشفة</ButtonText>
          </Button>
          <ActionsMenu
            place="row"
            actions={[{ id: 'edit', label: 'تعديل', icon: Pencil, onPress: () => {} }]}
            testID="menu"
          />
          <ResponsiveLayer
            title="تعديل المهمة"
            trigger={(trigger) => <IconButton icon={Pencil} label="تعديل" {...trigger} />}
            footer={
              <Button>
                <ButtonText>حفظ</ButtonText>
              </Button>
            }
          />
        </>
      }
    />,
  );
  // The name of each button: its `aria-label`, or its text if it has none.
  const names = () =>
    screen.getAllByRole('button').map((button) => button.getAttribute('aria-label') ?? button.textContent);
  expect(names()).toEqual(['أرشفة: صيانة الضاغط', 'خيارات: صيانة الضاغط', 'تعديل: صيانة الضاغط']);

  await user.click(screen.getByRole('button', { name: 'تعديل: صيانة الضاغط' }));
  await screen.findByRole('dialog', { name: 'تعديل المهمة' });
  // While the dialog is open, the query finds only the layer's buttons, and these go without the
  // row's name.
  expect(names()).toEqual(['إغلاق', 'حفظ']);
  // The title must not be announced by a second heading.
  expect(screen.getAllByRole('heading', { name: 'تعديل المهمة' })).toHaveLength(1);
  await clinic.close();
});
