import { ExpenseView } from '@/expense-detail/expense-view';

export default ExpenseView;
