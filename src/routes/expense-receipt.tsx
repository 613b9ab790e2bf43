import { ExpenseReceipt } from '@/expense-detail/receipt/expense-receipt';

export default ExpenseReceipt;
