// What the previews use of the 3D engine. Reach it through `load3DEngine`: it is large.
// Nothing here may fetch from another host, as the default loading screen and the decoders of
// compressed meshes and textures would.
import { AbstractEngine } from "@babylonjs/core/Engines/abstractEngine";
// Without these, files of common exporters fail to load or lose the print.
import "@babylonjs/loaders/glTF/2.0/Extensions/EXT_texture_webp";
import "@babylonjs/loaders/glTF/2.0/Extensions/KHR_materials_pbrSpecularGlossiness";
import "@babylonjs/loaders/glTF/2.0/glTFLoader";
import "@babylonjs/loaders/glTF/glTFFileLoader";
import "@babylonjs/loaders/OBJ/objFileLoader";

export { ArcRotateCamera } from "@babylonjs/core/Cameras/arcRotateCamera";
export { BoundingInfo } from "@babylonjs/core/Culling/boundingInfo";
export { Engine } from "@babylonjs/core/Engines/engine";
export { AppendSceneAsync, ImportMeshAsync } from "@babylonjs/core/Loading/sceneLoader";
export { PBRMaterial } from "@babylonjs/core/Materials/PBR/pbrMaterial";
export { DynamicTexture } from "@babylonjs/core/Materials/Textures/dynamicTexture";
export { HDRCubeTexture } from "@babylonjs/core/Materials/Textures/hdrCubeTexture";
export { Texture } from "@babylonjs/core/Materials/Textures/texture";
export { Color3, Color4 } from "@babylonjs/core/Maths/math.color";
export { Vector3, Vector4 } from "@babylonjs/core/Maths/math.vector";
export { CreateBox } from "@babylonjs/core/Meshes/Builders/boxBuilder";
export { CreatePlane } from "@babylonjs/core/Meshes/Builders/planeBuilder";
export { Mesh } from "@babylonjs/core/Meshes/mesh";
export { Tags } from "@babylonjs/core/Misc/tags";
export { Tools } from "@babylonjs/core/Misc/tools";
export { Scene } from "@babylonjs/core/scene";

// Loading a scene fails on an engine without any loading screen.
AbstractEngine.DefaultLoadingScreenFactory = () => ({
  displayLoadingUI() {},
  hideLoadingUI() {},
  loadingUIBackgroundColor: "",
  loadingUIText: "",
});
