import type { ComponentProps } from 'react';
import { promiseRender } from '#/components/layers/promiseRender';
import { CategoryForm } from '#/records/services/form/fillOutCategoryForm';

type Props = Omit<ComponentProps<typeof CategoryForm>, 'title' | 'label'>;

/** Asks for the name of a new category of lab services without storing it. */
export const [fillOutLabServiceCategoryForm, FillOutLabServiceCategoryFormModal] = promiseRender((props: Props) => (
  <CategoryForm title="إضافة فئة خدمات مخبرية" label="اسم فئة الخدمات المخبرية" {...props} />
));
