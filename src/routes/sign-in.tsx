import { SignIn } from '@/first-run/sign-in/sign-in';

export default SignIn;
