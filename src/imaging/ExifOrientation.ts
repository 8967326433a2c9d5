export { ExifOrientation } from "@/zirca/math/ExifOrientation";
