import { Redirect, useLocalSearchParams } from 'expo-router';

/** Where a link to an expense leads: to its page when it names a change request, else to the form that edits it. */
export function ExpenseEditRedirect() {
  const { id, edit, group } = useLocalSearchParams<{ id: string; edit?: string; group?: string }>();
  if (edit) return <Redirect href={{ pathname: '/expense-view/[id]', params: { id, edit } }} />;
  return <Redirect href={{ pathname: '/add-expense', params: { edit: id, ...(group && { group }) } }} />;
}
