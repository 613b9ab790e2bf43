import type { Page } from 'playwright-core';

/** Presses the button, chooses an account in the chooser, and waits until the app has led on. */
export async function continueWithGoogle(page: Page, name: string, email: string): Promise<void> {
  const opened = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'Continue with Google' }).click();
  const chooser = await opened;
  await chooser.getByRole('button', { name: 'Continue' }).waitFor();
  const known = chooser.getByRole('button', { name: email });
  if (await known.count()) await known.click();
  else {
    await chooser.getByLabel('Name').fill(name);
    await chooser.getByLabel('Email').fill(email);
    await chooser.getByRole('button', { name: 'Continue' }).click();
  }
  await page.waitForURL(({ pathname }) => !['/sign-in', '/welcome'].includes(pathname));
}
