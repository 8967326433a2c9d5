export { CloudResourceConfiguration, cloudResourceConfiguration } from "./cloud";
export { CloudConfigJsonValidator } from "./cloud-config";
export {
  decoEffectGroupRouter,
  decoEffectImageRouter,
  imageRouter,
  jsonRouter,
  viewImageRouter,
} from "./routers";
