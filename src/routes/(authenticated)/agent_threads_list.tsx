// Not built yet.
export {NotBuiltYet as default} from '@/components/not_built_yet';
