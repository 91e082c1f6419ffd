import { bloodPressure } from './blood-pressure';
import { healthyBack } from './healthy-back';
import { smokeFree } from './smoke-free';

/** Care protocols that patients can install. */
export const protocols = [bloodPressure, healthyBack, smokeFree];
