import { bloodPressure } from './blood-pressure';
import { healthyBack } from './healthy-back';
import { smokeFree } from './smoke-free';

/** The care protocols that the service has. */
export const protocols = [bloodPressure, healthyBack, smokeFree];
