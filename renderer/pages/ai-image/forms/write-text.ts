import type { FormCache, ProductForm, ProductText } from '../form-cache'

/** What the user writes is his own from then on. */
export function writtenText<Form extends ProductForm>({ state }: FormCache<Form>, name: ProductText, text: string) {
  const change: Partial<ProductForm> = { [name]: text, ownTexts: [...new Set([...state.ownTexts, name])] }
  return change as Partial<Form>
}
