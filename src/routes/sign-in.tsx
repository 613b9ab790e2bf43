import { SignIn } from '@/welcome/sign-in/sign-in';

export default SignIn;
