import { AddExpense } from '@/expenses/add-expense';

export default AddExpense;
