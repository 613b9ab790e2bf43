import { ExpenseEditRedirect } from '@/expense-detail/expense-link';

export default ExpenseEditRedirect;
