export { FakeStorage } from '../../platform/storage/fake-storage';
