type Forms = Partial<Record<Intl.LDMLPluralRule, string>> & { other: string };

/** Picks the form for a count: exactly 0, 1 and 2 first take their own forms, then the locale's rules decide. */
export function plural(locale: string, count: number, forms: Forms): string {
  const exact = ([forms.zero, forms.one, forms.two] as const)[count];
  const category = new Intl.PluralRules(locale).select(count);
  return exact ?? forms[category] ?? (category === 'two' ? forms.few : undefined) ?? forms.other;
}
