import { type FormCache, type ProductForm, type ProductText, setProduct } from '../form-cache'

/** What the user writes is his own from then on. */
export function writeText<Form extends ProductForm>(form: FormCache<Form>, name: ProductText, text: string): void {
  const ownTexts = [...new Set([...form.state.ownTexts, name])]
  setProduct(form, { [name]: text, ownTexts })
}
